/** Tells the user that something could not be saved on this device. */
export function reportLocalFailure(error: unknown) {
  const reason = error instanceof Error ? error.message : String(error);
  window.dispatchEvent(
    new CustomEvent('nefo-sync-toast', { detail: { kind: 'error', scope: 'local', reason } }),
  );
}
