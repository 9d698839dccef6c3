/*
 * Sends each value once on mount and again whenever it changes, in separate effects, so that one
 * change does not repeat the other reports. Both surfaces report the timer and the task, while
 * alerts and the motion setting come from the rail alone.
 */
import { useEffect } from 'react';
import { sendEdgeDockAction } from '../bridge/sendEdgeDockAction';

type DockReports = {
  surface: 'rail' | 'panel';
  isTimerShown: boolean;
  isTaskShown: boolean;
  isAlertPending: boolean;
};

/** Reports what only pages can read: page storage, and whether the user wants less motion. */
export function useDockReports({
  surface,
  isTimerShown,
  isTaskShown,
  isAlertPending,
}: DockReports) {
  const isRail = surface === 'rail';

  useEffect(() => {
    void sendEdgeDockAction({ action: 'compact-timer', visible: isTimerShown });
  }, [isTimerShown]);

  useEffect(() => {
    void sendEdgeDockAction({ action: 'focus-task', visible: isTaskShown });
  }, [isTaskShown]);

  useEffect(() => {
    if (isRail) void sendEdgeDockAction({ action: 'timer-alert', pending: isAlertPending });
  }, [isRail, isAlertPending]);

  useEffect(() => {
    if (!isRail) return;
    const stillness = matchMedia('(prefers-reduced-motion: reduce)');
    const report = () => void sendEdgeDockAction({ action: 'motion', reduced: stillness.matches });
    // The `change` event does not fire for the initial value, so that is reported directly.
    report();
    stillness.addEventListener('change', report);
    return () => stillness.removeEventListener('change', report);
  }, [isRail]);
}
