import { useKeyDown } from '../hooks/useKeyDown';
import type { ModuleId } from '../records/layout/layoutItems';
import { useGlobalShortcut } from '../services/useGlobalShortcut';
import type { ShortcutMap } from './usePreferences';

type DashboardKeys = {
  shortcuts: ShortcutMap;
  focusModule: (id: ModuleId) => void;
  toggleTimer: () => void;
  /** Closes what covers the dashboard. Returns whether there was anything. */
  leaveView: () => boolean;
};

/** The shortcuts of the whole dashboard. Modules handle their own. */
export function useDashboardKeys({
  shortcuts,
  focusModule,
  toggleTimer,
  leaveView,
}: DashboardKeys) {
  useGlobalShortcut(shortcuts.focusBrainDump, () => focusModule('brainDump'));
  useGlobalShortcut(shortcuts.focusPasteBoard, () => focusModule('pasteboard'));
  useGlobalShortcut(shortcuts.toggleFocusTimer, toggleTimer);

  useKeyDown((event) => {
    // A menu, a dialog or a field has already used the key.
    const isTaken = event.defaultPrevented || event.isComposing;
    if (event.key === 'Escape' && !isTaken && leaveView()) event.preventDefault();
  });
}
