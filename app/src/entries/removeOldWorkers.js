// Pages from files and extensions are always current: a worker of an older build would serve stale ones.
if (location.protocol.startsWith('file') || location.protocol.includes('extension')) {
  const ignore = () => {};
  try {
    navigator.serviceWorker?.getRegistrations().then((workers) => {
      for (const worker of workers) worker.unregister().catch(ignore);
    }, ignore);
    globalThis.caches?.keys().then((names) => {
      for (const name of names) caches.delete(name).catch(ignore);
    }, ignore);
  } catch {}
}
