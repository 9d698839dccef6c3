import type { ShellWindow, WindowOptions, Windows } from '../runtime/desktopRuntime';
import { watchStorage } from '../storage/storage-mark';

/**
 * Remembers every window that the shell creates, so that it can tell whose page sends a request.
 * Also sees to it that all pages share one storage.
 */
export function keepWindows({ create }: Windows) {
  const windows = new Map<number, ShellWindow>();
  return {
    create(options: WindowOptions): ShellWindow {
      const window = create(options);
      const { id } = window.page;
      watchStorage(window.page);
      windows.set(id, window);
      window.on('closed', () => void windows.delete(id));
      return window;
    },
    findWindow: (pageId: number) => windows.get(pageId),
  };
}
