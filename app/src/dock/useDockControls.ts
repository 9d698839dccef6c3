import type { EdgeDockState } from '../bridge/edgeDock';
import { sendEdgeDockAction } from '../bridge/sendEdgeDockAction';
import { useStickyState } from '../hooks/useStickyState';
import { useSound } from '../services/useSound';
import { clearTimerAlert, readTimerAlert } from '../tools/timer/timerAlert';
import { useTimerAlert } from '../tools/timer/useTimerAlert';
import { useTimerStatus } from '../tools/timer/useTimerStatus';

export type DockControls = ReturnType<typeof useDockControls>;

/** Controls for the timer and the board's media, which work whether their modules are open or not. */
export function useDockControls({ focusCommandPending, boardMediaBusy }: EdgeDockState) {
  const [isMuted] = useStickyState(false, 'nefo-muted');
  const playSound = useSound(isMuted);
  const status = useTimerStatus();
  const alert = useTimerAlert();

  function confirmAlert(id: number) {
    // Another window may have confirmed this alert, and a later run may have ended since.
    if (readTimerAlert()?.id !== id) return;
    void sendEdgeDockAction({ action: 'confirm-timer-alert' });
    clearTimerAlert(id);
    playSound('click');
  }

  return {
    status,
    alert,
    playSound,
    confirmAlert,
    /**
     * Starts or pauses the timer, or first confirms the end of the last run. The desktop application passes
     * the press on to the dock's panel, whose page runs the timer (`useDockTimerCommand`).
     */
    toggleTimer() {
      const pending = alert ?? readTimerAlert();
      if (pending) confirmAlert(pending.id);
      else if (!focusCommandPending) void sendEdgeDockAction({ action: 'focus-toggle' });
    },
    toggleMedia() {
      if (!boardMediaBusy) void sendEdgeDockAction({ action: 'board-media-toggle' });
    },
  };
}
