import type { ShellWindow } from '../runtime/desktopRuntime';

/** One that is gone already would throw. */
export function closeWindow(window: ShellWindow | null) {
  if (window?.isDestroyed() === false) window.close();
}
