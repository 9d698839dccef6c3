import type { Rectangle, ShellWindow } from '../runtime/desktopRuntime';

type MediaFullscreenOptions = {
  platform: NodeJS.Platform;
  /** Whether the window is large enough already for the player, so that it stays as it is. */
  useExistingViewport?: () => boolean;
  onEnter?: () => void;
  onLeave?: () => void;
};

/** When a player in the page fills the screen, the window does so, too, and goes back afterwards. */
export function installMediaFullscreen(
  window: ShellWindow,
  {
    platform,
    useExistingViewport: fillsPlace = () => false,
    onEnter,
    onLeave,
  }: MediaFullscreenOptions,
) {
  let before: { bounds: Rectangle; ownsFullscreen: boolean } | null = null;

  // On macOS, the other kind of fullscreen would move the window into a workspace of its own.
  const setFullscreen = (isFull: boolean) =>
    platform === 'darwin' ? window.setSimpleFullScreen(isFull) : window.setFullScreen(isFull);

  window.on('enterPageFullScreen', () => {
    if (before || window.isDestroyed()) return;
    const isFull = window.isFullScreen() || window.isSimpleFullScreen();
    before = { bounds: window.getBounds(), ownsFullscreen: !fillsPlace() && !isFull };
    onEnter?.();
    if (before.ownsFullscreen) setFullscreen(true);
    // Escape reaches the player only if the page has the focus, and not just its window.
    window.page.focus();
  });
  window.on('leavePageFullScreen', () => {
    if (!before || window.isDestroyed()) return;
    const { bounds, ownsFullscreen } = before;
    before = null;
    if (ownsFullscreen) {
      setFullscreen(false);
      window.setBounds(bounds);
    }
    onLeave?.();
  });
  window.on('closed', () => {
    before = null;
  });
}
