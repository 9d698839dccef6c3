import { useLayoutEffect, useMemo, useState } from 'react';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import {
  readTimerState,
  TIMER_KEYS,
  type TimerState,
  writeTimerState,
} from '../../records/timer/timerState';
import { reportLocalFailure } from '../../storage/reportLocalFailure';
import { writeDefaultText, writeText } from '../../storage/storedText';
import { dropMissedRun } from './timerRun';
import { readTexts, useStoredTexts } from './useStoredTexts';

type Change = (state: TimerState, now: number) => TimerState;

/** The one timer of all windows, and what changes it. */
export function useTimerState() {
  const texts = useStoredTexts(TIMER_KEYS);
  const stored = useMemo(() => readTimerState(texts), [texts]);
  // Where storage is full, this window goes on alone until the stored timer changes again.
  const [unsaved, setUnsaved] = useState<{ state: TimerState; texts: string } | null>(null);
  const [isOpen, setOpen] = useState(false);
  const getUnsaved = (texts: unknown) =>
    unsaved && unsaved.texts === JSON.stringify(texts) ? unsaved.state : null;
  /** The screen may not know yet what another window has just stored. */
  const read = (texts = readTexts(TIMER_KEYS)) => getUnsaved(texts) ?? readTimerState(texts);

  const { readTimer, changeTimer } = useStableFunctions({
    readTimer: () => read(),
    changeTimer(change: Change, write = writeText): TimerState {
      const texts = readTexts(TIMER_KEYS);
      const state = change(read(texts), Date.now());
      try {
        for (const [index, [key, text]] of writeTimerState(state).entries()) {
          if (text !== texts[index]) write(key, text);
        }
        setUnsaved(null);
      } catch (error) {
        setUnsaved({ state, texts: JSON.stringify(readTexts(TIMER_KEYS)) });
        if (write === writeText) reportLocalFailure(error);
      }
      return state;
    },
  });

  useLayoutEffect(() => {
    changeTimer(dropMissedRun, writeDefaultText);
    setOpen(true);
  }, [changeTimer]);

  const state = getUnsaved(texts) ?? stored;
  // Nobody may take the missed run of the first moment for one that ends now.
  return [isOpen ? state : dropMissedRun(state, Date.now()), changeTimer, readTimer] as const;
}
