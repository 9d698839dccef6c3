/*
 * Keeps a React copy of the desktop application's shortcuts, filled by a request on mount and on
 * each language change, and refreshed by state events. `submit` sends one change and reports its
 * progress under the shortcut's id in `statuses`. Without a bridge the list stays empty and
 * `isDesktop` is false.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { getDesktopBridge } from '../../../bridge/pageHost';
import type { DesktopShortcut } from '../../../bridge/requests';
import type { ShortcutStatus } from '../../../ui/ShortcutRow';

/** The system-wide shortcuts, which the desktop application stores. */
export function useDesktopShortcuts() {
  const { t, i18n } = useTranslation();
  const [shortcuts, hold] = useState<readonly DesktopShortcut[]>([]);
  const [statuses, setStatuses] = useState<Record<string, ShortcutStatus>>({});
  const bridge = getDesktopBridge();
  const language = i18n.resolvedLanguage;

  useEffect(() => {
    // An answer that arrives after unmounting or a language change is dropped, so it cannot
    // replace the newer one.
    let isCurrent = true;
    const bridge = getDesktopBridge();
    bridge?.settingsGetState?.({ language }).then((answer) => {
      if (isCurrent && 'shortcuts' in answer) hold(answer.shortcuts);
    });
    const stopListening = bridge?.onSettingsState?.((state) => hold(state.shortcuts));
    return () => {
      isCurrent = false;
      stopListening?.();
    };
  }, [language]);

  const setStatus = (id: string, message = '', tone: ShortcutStatus['tone'] = '') =>
    setStatuses((before) => ({ ...before, [id]: { message, tone } }));

  const submit = async (id: string, shortcut: string | null) => {
    setStatus(id, t('helpModal.desktopShortcutSaving'));
    const change = { id, shortcut, language };
    // A rejected request and a missing bridge both give undefined, which ends in the error status
    // below.
    const answer = await bridge?.settingsUpdateShortcut?.(change).catch(() => undefined);
    if (answer?.state) hold(answer.state.shortcuts);
    if (answer?.success) {
      setStatus(id, answer.message || t('helpModal.desktopShortcutUpdated'), 'success');
    } else {
      setStatus(id, answer?.message || t('helpModal.desktopShortcutFailed'), 'error');
    }
  };

  return { isDesktop: Boolean(bridge?.settingsGetState), shortcuts, statuses, setStatus, submit };
}
