import { useEffect, useRef } from 'react';

const DELAY_MS = 700;

/**
 * Runs an action of a menu. If it succeeds, the menu closes after the user could see that, unless
 * another action was chosen or the menu was closed meanwhile.
 */
export function useCloseAfterSuccess(open: boolean, onClose: () => void) {
  const latestClose = useRef(onClose);
  const timer = useRef(0);
  const turn = useRef(0);
  useEffect(() => {
    latestClose.current = onClose;
  });

  const begin = () => {
    clearTimeout(timer.current);
    turn.current += 1;
    return turn.current;
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: each opening and closing cancels a pending close.
  useEffect(() => () => void begin(), [open]);

  return async (action: () => Promise<unknown>) => {
    const own = begin();
    const isDone = (await action()) === true;
    if (isDone && own === turn.current) {
      timer.current = window.setTimeout(() => latestClose.current(), DELAY_MS);
    }
  };
}
