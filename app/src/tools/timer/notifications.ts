import { getDesktopBridge } from '../../bridge/pageHost';

type Notice = { title: string; body: string; requireInteraction: boolean };

/** Shows a notification of the desktop application or, without it, of the browser. */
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

/** Asks for permission to show notifications. The browser remembers the answer. */
export function askToNotify(soundIntensity: number) {
  if (isLoud(soundIntensity) && canNotify('default')) void Notification.requestPermission();
}

const isLoud = (soundIntensity: number) => soundIntensity > 0.3;

/** The browsers of some phones have no notifications. */
function canNotify(permission: NotificationPermission): boolean {
  return 'Notification' in window && Notification.permission === permission;
}
