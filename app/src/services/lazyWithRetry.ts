import { type ComponentType, lazy } from 'react';
import { markReload, removeReloadMark } from '../storage/reloadMarks';

/** As the browsers put it. */
const LOAD_FAILURES = [
  'dynamically imported module',
  'Importing a module script failed',
  'ChunkLoadError',
];

/**
 * A screen that loads when it is first shown. After an update the old page asks for files that are
 * gone: reloading it once brings the new ones.
 */
export function lazyWithRetry<Props>(
  importer: () => Promise<{ default: ComponentType<Props> }>,
  name: string,
) {
  return lazy(async () => {
    try {
      const module = await importer();
      removeReloadMark(name);
      return module;
    } catch (error) {
      // Offline, a reload would take away what still works.
      if (!isLoadFailure(error) || !navigator.onLine || !markReload(name)) throw error;
      location.reload();
      // The reload replaces the page, so nothing is shown meanwhile.
      return new Promise<never>(() => {});
    }
  });
}

function isLoadFailure(error: unknown): boolean {
  const message = error instanceof Error ? `${error.name}: ${error.message}` : String(error);
  return LOAD_FAILURES.some((failure) => message.includes(failure));
}
