import type { ShellWindow } from '../runtime/desktopRuntime';

/**
 * Hides a window, after it has left fullscreen. On macOS, its fullscreen space would otherwise stay
 * behind, empty.
 */
export function hideWindow(window: ShellWindow) {
  if (!window.isFullScreen()) {
    window.hide();
    return;
  }
  const stopWaiting = window.on('leaveFullScreen', () => {
    stopWaiting();
    window.hide();
  });
  window.setFullScreen(false);
}
