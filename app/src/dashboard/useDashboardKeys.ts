import { useEffect, useEffectEvent } from 'react';
import type { ModuleId } from '../records/layout/layoutItems';
import { useGlobalShortcut } from '../services/useGlobalShortcut';
import type { ShortcutMap } from './usePreferences';

type DashboardKeys = {
  shortcuts: ShortcutMap;
  focusModule: (id: ModuleId) => void;
  toggleTimer: () => void;
  /** Leaves whatever covers the dashboard, and answers whether there was anything. */
  leaveView: () => boolean;
};

/** The keys that work anywhere on the dashboard; a module hears its own. */
export function useDashboardKeys({
  shortcuts,
  focusModule,
  toggleTimer,
  leaveView,
}: DashboardKeys) {
  useGlobalShortcut(shortcuts.focusBrainDump, () => focusModule('brainDump'));
  useGlobalShortcut(shortcuts.focusPasteBoard, () => focusModule('pasteboard'));
  useGlobalShortcut(shortcuts.toggleFocusTimer, toggleTimer);

  const press = useEffectEvent((event: KeyboardEvent) => {
    // A menu, a dialog or a field that was open has used the key for itself.
    const isTaken = event.defaultPrevented || event.isComposing;
    if (event.key === 'Escape' && !isTaken && leaveView()) event.preventDefault();
  });
  useEffect(() => {
    const hear = (event: KeyboardEvent) => press(event);
    window.addEventListener('keydown', hear);
    return () => window.removeEventListener('keydown', hear);
  }, []);
}
