/** Parts of the messages that browsers and the build tool give when a file could not be loaded. */
const LOAD_FAILURES = [
  'dynamically imported module',
  'Importing a module script failed',
  'ChunkLoadError',
  'Unable to preload CSS',
];

/** Loads a part of the application. Without a connection, it waits and tries again once there is one. */
export async function importWhenOnline<Part>(importer: () => Promise<Part>): Promise<Part> {
  try {
    return await importer();
  } catch (error) {
    if (navigator.onLine || !isLoadFailure(error)) throw error;
    await new Promise((resolve) => window.addEventListener('online', resolve, { once: true }));
    return importWhenOnline(importer);
  }
}

export function isLoadFailure(error: unknown): boolean {
  const message = error instanceof Error ? `${error.name}: ${error.message}` : String(error);
  return LOAD_FAILURES.some((failure) => message.includes(failure));
}
