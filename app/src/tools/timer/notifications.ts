import { getDesktopBridge } from '../../bridge/pageHost';

type Notice = { title: string; body: string; requireInteraction: boolean };

/** Tells the user outside the page: through the desktop application, or else through the browser. */
export function notify(notice: Notice, soundIntensity: number) {
  const notifyNatively = getDesktopBridge()?.showNativeTimerCompleteNotification;
  if (notifyNatively) {
    notifyNatively(notice).catch((error) =>
      console.error('Failed to show native notification:', error),
    );
    return;
  }
  askToNotify(soundIntensity);
  if (!isLoud(soundIntensity) || !canNotify('granted')) return;
  try {
    const { title, ...options } = notice;
    new Notification(title, { ...options, icon: '/icon_TAVRIN_small.png' });
  } catch (error) {
    console.error('Failed to show notification:', error);
  }
}

/** Asks once: a browser remembers the answer. */
export function askToNotify(soundIntensity: number) {
  if (isLoud(soundIntensity) && canNotify('default')) void Notification.requestPermission();
}

const isLoud = (soundIntensity: number) => soundIntensity > 0.3;

/** Some phones' browsers have no notifications. */
function canNotify(permission: NotificationPermission): boolean {
  return 'Notification' in window && Notification.permission === permission;
}
