import { getDesktopBridge, isMacLikePlatform } from '../../bridge/pageHost';

/** Where the desktop application's window has no frame, it is moved by this strip. */
export function TitleBarStrip() {
  return (
    <div
      aria-hidden="true"
      className={isMacDesktop() ? 'h-14 [-webkit-app-region:drag] md:h-16' : 'h-3 md:h-4'}
    />
  );
}

/** The window's own buttons stand in its upper left corner there. */
export const isMacDesktop = () => getDesktopBridge() !== null && isMacLikePlatform();
