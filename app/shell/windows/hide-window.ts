import type { ShellWindow } from '../runtime/desktopRuntime';

/** On macOS, a hidden window would leave its fullscreen space behind, empty. */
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
