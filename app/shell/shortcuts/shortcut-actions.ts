/*
 * Runs the action behind a desktop shortcut and drops quick repeats. The id is looked up among the
 * shortcut definitions first, then either a certain note is shown at once or the debounce check
 * decides whether the action from the table runs. The times of the last runs belong to one call of
 * `createShortcutActions`, so callers share the debounce only if they share its result.
 */
import { isNoteSlot } from '../../src/bridge/desktopNotes';
import type { Result } from '../../src/bridge/requests';
import type { Shell, ShortcutActionsPart } from '../main/shell';
import { waitForRenderer } from '../storage/renderer-ready';
import { type DesktopShortcutId, getShortcutDefinition } from './desktop-shortcut-definitions';

/**
 * Within this time, a shortcut runs only once. A key that is held down repeats, and some systems
 * report a press twice.
 */
const DESKTOP_SHORTCUT_DEBOUNCE_MS = 250;

type Deps = Pick<
  Shell,
  | 'runtime'
  | 'widgetWindowManager'
  | 'toggleMainWindowVisibility'
  | 'createQuickAddWindow'
  | 'openQuickCaptureWidget'
  | 'toggleFocusTimerSurface'
  | 'openBoardWidget'
  | 'openCalendarWidget'
  | 'getExpandedWidgetByType'
  | 'collapseWidgetWindow'
  | 'sendCommandToWidget'
>;

export function createShortcutActions(shell: Deps): ShortcutActionsPart {
  const { clock } = shell.runtime;
  const recentDesktopShortcutRuns = new Map<DesktopShortcutId, number>();

  const actions = {
    mainWindowShortcut: () => shell.toggleMainWindowVisibility(),
    quickAddShortcut() {
      shell.createQuickAddWindow();
      return true;
    },
    quickCaptureShortcut: () => shell.openQuickCaptureWidget(),
    focusTimerShortcut: () => shell.toggleFocusTimerSurface(),
    boardShortcut: () => shell.openBoardWidget(),
    calendarShortcut: () => shell.openCalendarWidget(),
    notesShortcut() {
      const expanded = shell.getExpandedWidgetByType('notes');
      return expanded ? shell.collapseWidgetWindow(expanded) : showNotes();
    },
  };

  // Answers false both for an unknown id and for a dropped repeat, so a caller can't tell the two
  // apart.
  async function runDesktopShortcutAction(id: unknown, { noteSlot }: { noteSlot?: unknown } = {}) {
    const shortcutId = getShortcutDefinition(id)?.id;
    if (!shortcutId) return false;
    // A request for a certain note always shows that note, however often it comes.
    if (shortcutId === 'notesShortcut' && isNoteSlot(noteSlot)) return showNotes(noteSlot);
    // `isRepeated` also records the run, so it must be asked just once for each press.
    return isRepeated(shortcutId) ? false : actions[shortcutId]();
  }

  function isRepeated(id: DesktopShortcutId): boolean {
    const now = clock.now();
    // On the first run the difference is infinite, so it is never taken for a repeat.
    const lastRun = recentDesktopShortcutRuns.get(id) ?? Number.NEGATIVE_INFINITY;
    // The difference is negative if the clock was set back.
    if (Math.abs(now - lastRun) < DESKTOP_SHORTCUT_DEBOUNCE_MS) return true;
    // A dropped press doesn't renew the time. With runs asked for at 0, 100, 200 and 250 ms, the
    // first and the last go through.
    recentDesktopShortcutRuns.set(id, now);
    return false;
  }

  async function showNotes(slot?: number): Promise<Result> {
    const { widgetWindowManager } = shell;
    const created = widgetWindowManager.createWidget('notes');
    if (!created.success) return created;
    const { id } = created.widget;
    const window = await waitForRenderer(widgetWindowManager.windows.get(id) ?? null, clock);
    if (!window) return { success: false, error: 'app_not_ready' };
    // The command is sent only once the wait has given a window. `slot` is undefined when the
    // shortcut itself opens the notes.
    shell.sendCommandToWidget(id, { type: 'focus-notes-input', slot });
    return created;
  }

  return { runDesktopShortcutAction };
}
