import { useEffect, useRef } from 'react';

const DELAY_MS = 700;

/**
 * Runs what was chosen in a menu, and closes the menu once its success could be seen there. A newer
 * choice, or a menu that was closed meanwhile, takes the place of that.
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
  // biome-ignore lint/correctness/useExhaustiveDependencies: each opening and closing ends what was pending.
  useEffect(() => () => void begin(), [open]);

  return async (action: () => Promise<unknown>) => {
    const own = begin();
    const isDone = (await action()) === true;
    if (isDone && own === turn.current) {
      timer.current = window.setTimeout(() => latestClose.current(), DELAY_MS);
    }
  };
}
