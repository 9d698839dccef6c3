import type { Handlers } from '../channels/handle-requests';
import type { Shell } from '../main/shell';

const QUICK_REMINDER_DELAY_MS = 600_000;
const QUICK_START = { type: 'start-focus-timer', seconds: 600 } as const;

type TimerNotice = {
  title: string;
  body: string;
  requireInteraction?: boolean;
  /** True if the user has put off this notification before. */
  reminder?: boolean;
};

type Deps = Pick<
  Shell,
  | 'runtime'
  | 'widgetWindowManager'
  | 'getTrayIconPath'
  | 'showMainWindow'
  | 'sendCommandToMainWindow'
  | 'sendCommandToWidget'
>;

/**
 * Notifies the user that the time is up, and offers what to do next. The page sends the message in the
 * user's language, but the buttons and the later reminder are Chinese in every language.
 */
export function createTimerNotification(shell: Deps) {
  const { notifications, clock } = shell.runtime;

  /** Answers false if the system shows no notifications. */
  function showNativeTimerNotification({
    title,
    body,
    requireInteraction = false,
    reminder = false,
  }: TimerNotice): boolean {
    if (!notifications.isSupported()) return false;
    const actions = [startAgain, openStuckMode, remindLater];
    notifications.show({
      title,
      body,
      icon: shell.getTrayIconPath(),
      urgency: requireInteraction ? 'critical' : 'normal',
      stays: requireInteraction,
      actions: ['开始 10 分钟', '打开 SOS', reminder ? '再次稍后提醒' : '稍后提醒'],
      onClick: () => shell.showMainWindow(),
      onAction: (index) => void actions[index]?.(),
    });
    return true;
  }

  async function startAgain() {
    await shell.sendCommandToMainWindow(QUICK_START);
    for (const { id, type } of shell.widgetWindowManager.listWidgets()) {
      if (type === 'focus') shell.sendCommandToWidget(id, QUICK_START);
    }
  }

  const openStuckMode = () =>
    shell.sendCommandToMainWindow({ type: 'open-sos' }, { showWindow: true });

  const remindLater = () =>
    clock.after(QUICK_REMINDER_DELAY_MS, () => {
      showNativeTimerNotification({
        title: 'Tavrin',
        body: '提醒你回来收尾或重新开始 10 分钟。',
        reminder: true,
      });
    });

  return {
    'desktop:notify-timer-complete': (_caller, { title, body, requireInteraction }) => ({
      success: showNativeTimerNotification({
        title: toText(title) || 'Tavrin',
        body: toText(body) || '时间到了',
        requireInteraction: Boolean(requireInteraction),
      }),
    }),
  } satisfies Partial<Handlers>;
}

const toText = (value: unknown): string => (typeof value === 'string' ? value.trim() : '');
