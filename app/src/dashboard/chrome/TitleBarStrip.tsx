import { getDesktopBridge, isMacLikePlatform } from '../../bridge/pageHost';

/** A strip by which the user moves the desktop application's window, which has no title bar. */
export function TitleBarStrip() {
  return (
    <div
      aria-hidden="true"
      className={isMacDesktop() ? 'h-14 [-webkit-app-region:drag] md:h-16' : 'h-3 md:h-4'}
    />
  );
}

/** Whether the window has its own buttons in the upper left corner, as on macOS. */
export const isMacDesktop = () => getDesktopBridge() !== null && isMacLikePlatform();
