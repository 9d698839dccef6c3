import { useEffect, useState } from 'react';
import { getDesktopBridge } from '../../bridge/pageHost';
import type { WidgetType } from '../../bridge/widgets';
import { setLanguage } from '../../services/i18n';
import { normalizeUiLanguage } from '../../utils/language';
import { matchesAccelerator } from './matchesAccelerator';

/** Adopts the language of the desktop application, and makes the widget's shortcut work inside it. */
export function useDesktopSettings(type: WidgetType) {
  const [accelerator, setAccelerator] = useState<string | null>(null);
  const id = SHORTCUT_IDS[type];

  useEffect(() => {
    getDesktopBridge()
      ?.settingsGetState?.()
      .then((answer) => {
        if (!('shortcuts' in answer)) return;
        setLanguage(normalizeUiLanguage(answer.language));
        const shortcut = answer.shortcuts.find((shortcut) => shortcut.id === id);
        setAccelerator(shortcut?.accelerator ?? null);
      });
  }, [id]);

  useEffect(() => {
    const run = getDesktopBridge()?.desktopRunShortcutAction;
    if (!accelerator || !run) return;
    const press = (event: KeyboardEvent) => {
      if (event.repeat || !matchesAccelerator(accelerator, event)) return;
      event.preventDefault();
      event.stopPropagation();
      run({ id });
    };
    window.addEventListener('keydown', press, true);
    return () => window.removeEventListener('keydown', press, true);
  }, [accelerator, id]);
}

const SHORTCUT_IDS: Record<WidgetType, string> = {
  notes: 'notesShortcut',
  brainDump: 'quickCaptureShortcut',
  board: 'boardShortcut',
  calendar: 'calendarShortcut',
  focus: 'focusTimerShortcut',
};
