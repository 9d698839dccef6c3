/** As the browsers and the build tool put it. */
const LOAD_FAILURES = [
  'dynamically imported module',
  'Importing a module script failed',
  'ChunkLoadError',
  'Unable to preload CSS',
];

/** What does not arrive without a connection is asked for again once there is one. */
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
