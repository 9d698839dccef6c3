import type { Rectangle, ShellWindow } from '../runtime/desktopRuntime';

type MediaFullscreenOptions = {
  platform: NodeJS.Platform;
  /** Whether the player fills a place that is there already, so that the window stays as it is. */
  useExistingViewport?: () => boolean;
  onEnter?: () => void;
  onLeave?: () => void;
};

/** Lets a player of the page fill the screen with the window, and puts the window back after it. */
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

  // On macOS the other kind would move the window into a space of its own.
  const setFullscreen = (isFull: boolean) =>
    platform === 'darwin' ? window.setSimpleFullScreen(isFull) : window.setFullScreen(isFull);

  window.on('enterPageFullScreen', () => {
    if (before || window.isDestroyed()) return;
    const isFull = window.isFullScreen() || window.isSimpleFullScreen();
    before = { bounds: window.getBounds(), ownsFullscreen: !fillsPlace() && !isFull };
    onEnter?.();
    if (before.ownsFullscreen) setFullscreen(true);
    // Escape reaches the player only where the page has the focus, not its window.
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
