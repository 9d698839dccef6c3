import type { DesktopCommand } from '../../src/bridge/pushes';
import type { EdgeDock } from './edge-dock';

const LONGEST_ANSWER_MS = 5000;
const REFUSED = { success: false };

/**
 * The button that starts and pauses the focus timer. The timer runs in the panel's page, whichever
 * module that shows.
 */
export function createTimerCommand(dock: EdgeDock) {
  const { options, current, timers, hover } = dock;
  let sequence = 0;
  let undelivered: DesktopCommand | null = null;

  function toggleFocusTimer(): { success: boolean } {
    if (!current.enabled || current.disposed || current.pendingFocusCommand !== null) {
      return REFUSED;
    }
    hover.cancelHoverPreview();
    const panel = dock.findOrCreate('panel');
    const now = options.clock.now();
    const commandId = `edge-focus-${now}-${++sequence}`;
    // If the page gets the command later than this, it must not start the timer any more.
    const expiresAt = now + LONGEST_ANSWER_MS;
    undelivered = { type: 'toggle-focus-timer', commandId, expiresAt };
    current.pendingFocusCommand = commandId;
    current.focusControlError = false;
    if (current.focusControlsReady && !panel.page.isLoading()) deliver();
    timers.after('focusCommandTimer', LONGEST_ANSWER_MS, () => {
      settleFocusCommand(commandId, false);
      dock.notify();
    });
    dock.notify();
    return { success: true };
  }

  /** Called when the panel's page has begun to listen for commands. */
  function hearFocusControls() {
    current.focusControlsReady = true;
    deliver();
  }

  function deliver() {
    if (undelivered) dock.find('panel')?.page.send('desktop:command', undelivered);
    undelivered = null;
  }

  /** Ends the pending command. Answers to older commands are ignored. */
  function settleFocusCommand(id: unknown, success: unknown) {
    if (current.pendingFocusCommand === null || id !== current.pendingFocusCommand) return;
    timers.cancel('focusCommandTimer');
    undelivered = null;
    current.pendingFocusCommand = null;
    current.focusControlError = success !== true;
  }

  return { toggleFocusTimer, hearFocusControls, settleFocusCommand };
}
