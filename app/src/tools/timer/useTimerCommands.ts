import { useEffect, useEffectEvent, useRef } from 'react';
import type { FocusTimer } from './useFocusTimer';

/** What another part of the application asks of the timer. */
export type FocusTimerCommand = {
  id?: string;
  action: 'toggle' | 'stop' | 'start';
  /** For a start. */
  seconds?: number;
  expiresAt?: number;
};

export type CommandReceipt = { id?: string; success: boolean };

type TimerCommandsOptions = {
  timer: FocusTimer;
  externalCommand: FocusTimerCommand | null;
  onExternalCommandApplied?: (receipt: CommandReceipt) => void;
  /** Each rise toggles the timer. */
  triggerTimer: number;
  onStart: () => void;
};

/** Does what the host asks, and each thing once, however often the host renders. */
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

/** Answers whether there was anything to do. */
function run({ action, seconds }: FocusTimerCommand, timer: FocusTimer): boolean {
  if (action === 'toggle') timer.toggleTimer();
  else if (action === 'stop') timer.resetTimer();
  else if (action === 'start' && Number.isFinite(Number(seconds)) && Number(seconds) > 0) {
    timer.startFocus(Number(seconds));
  } else return false;
  return true;
}
