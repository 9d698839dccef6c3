import type { ShellWindow } from '../runtime/desktopRuntime';

/** Closes a window, unless there is none or it is gone already, which would throw. */
export function closeWindow(window: ShellWindow | null) {
  if (window?.isDestroyed() === false) window.close();
}
