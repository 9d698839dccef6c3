import { useMemo, useState } from 'react';
import { useStableFunctions } from '../hooks/useStableFunctions';
import type { FocusTimerCommand } from '../tools/timer/useTimerCommands';
import type { Preferences } from './usePreferences';

type TimerCardOptions = { preferences: Preferences; switchZen: (isZen: boolean) => void };

/** Passes the dashboard's shortcut and the desktop application's commands to the timer's card. */
export function useTimerCard({ preferences, switchZen }: TimerCardOptions) {
  const { clockStyle, setClockStyle, soundIntensity, setSoundIntensity } = preferences;
  const [triggerTimer, setTrigger] = useState(0);
  const [externalCommand, commandTimer] = useState<FocusTimerCommand | null>(null);
  const { toggleTimer, onExternalCommandApplied } = useStableFunctions({
    toggleTimer: () => setTrigger((count) => count + 1),
    // Otherwise a card that is hidden and shown again would carry out the command a second time.
    onExternalCommandApplied: () => commandTimer(null),
  });

  const timerProps = useMemo(
    () => ({
      clockStyle,
      setClockStyle,
      soundIntensity,
      setSoundIntensity,
      triggerTimer,
      externalCommand,
      onExternalCommandApplied,
      onZenToggle: switchZen,
    }),
    [
      clockStyle,
      setClockStyle,
      soundIntensity,
      setSoundIntensity,
      triggerTimer,
      externalCommand,
      onExternalCommandApplied,
      switchZen,
    ],
  );
  return { timerProps, toggleTimer, commandTimer };
}

export type TimerCard = ReturnType<typeof useTimerCard>;
