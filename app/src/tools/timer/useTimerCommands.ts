import { useEffect, useEffectEvent, useRef } from 'react';
import type { FocusTimer } from './useFocusTimer';

/** A command for the timer, for example from the dock or the quick menu. */
export type FocusTimerCommand = {
  id?: string;
  action: 'toggle' | 'stop' | 'start';
  /** The length of the run, for `start`. */
  seconds?: number;
  expiresAt?: number;
};

export type CommandReceipt = { id?: string; success: boolean };

type TimerCommandsOptions = {
  timer: FocusTimer;
  externalCommand: FocusTimerCommand | null;
  onExternalCommandApplied?: (receipt: CommandReceipt) => void;
  /** A counter. Each time it grows, the timer starts or pauses. */
  triggerTimer: number;
  onStart: () => void;
};

/** Carries out each command once, however often the component renders. */
export function useTimerCommands({
  timer,
  externalCommand,
  onExternalCommandApplied,
  triggerTimer,
  onStart,
}: TimerCommandsOptions) {
  const applied = useRef<unknown>(null);
  const receive = useEffectEvent((command: FocusTimerCommand | null) => {
    if (typeof command !== 'object' || command === null) return;
    const { id, expiresAt } = command;
    if (applied.current === (id ?? command)) return;
    const isLate = expiresAt !== undefined && Date.now() > expiresAt;
    if (!isLate && !run(command, timer)) return;
    applied.current = id ?? command;
    if (command.action === 'start' && !isLate) onStart();
    onExternalCommandApplied?.({ id, success: !isLate });
  });
  useEffect(() => receive(externalCommand), [externalCommand]);

  const triggered = useRef(triggerTimer);
  const trigger = useEffectEvent((count: number) => {
    if (count > triggered.current) timer.toggleTimer();
    triggered.current = count;
  });
  useEffect(() => trigger(triggerTimer), [triggerTimer]);
}

/** Returns false if the command was invalid. */
function run({ action, seconds }: FocusTimerCommand, timer: FocusTimer): boolean {
  if (action === 'toggle') timer.toggleTimer();
  else if (action === 'stop') timer.resetTimer();
  else if (action === 'start' && Number.isFinite(Number(seconds)) && Number(seconds) > 0) {
    timer.startFocus(Number(seconds));
  } else return false;
  return true;
}
