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

/** The state of the timer, which all windows share through storage, and functions that change it. */
export function useTimerState() {
  const texts = useStoredTexts(TIMER_KEYS);
  const stored = useMemo(() => readTimerState(texts), [texts]);
  // If storage is full, this window continues on its own until another window stores a change.
  const [unsaved, setUnsaved] = useState<{ state: TimerState; texts: string } | null>(null);
  const [isOpen, setOpen] = useState(false);
  const getUnsaved = (texts: unknown) =>
    unsaved && unsaved.texts === JSON.stringify(texts) ? unsaved.state : null;
  /** Reads storage itself, since the last render may not know what another window has just stored. */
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
  // In the first render, a run that ended long ago must not look as if it ended now.
  return [isOpen ? state : dropMissedRun(state, Date.now()), changeTimer, readTimer] as const;
}
