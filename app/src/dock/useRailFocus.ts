/*
 * Keeps the last reported focus state in a ref, so that only changes are sent and none of them
 * causes a render.
 */
import { type FocusEvent, useLayoutEffect, useRef } from 'react';
import { sendEdgeDockAction } from '../bridge/sendEdgeDockAction';

/** Moves the focus from the handle into the open rail, which stays open while it has the focus. */
export function useRailFocus(isUsable: boolean) {
  const handle = useRef<HTMLButtonElement>(null);
  const firstButton = useRef<HTMLButtonElement>(null);
  const hasKeyboard = useRef(false);

  useLayoutEffect(() => {
    if (isUsable && document.activeElement === handle.current) firstButton.current?.focus();
  }, [isUsable]);

  function tell(isInRail: boolean) {
    if (isInRail === hasKeyboard.current) return;
    hasKeyboard.current = isInRail;
    void sendEdgeDockAction({ action: 'keyboard', isInRail });
  }

  return {
    handle,
    firstButton,
    handlers: {
      // A focus by mouse usually does not match `:focus-visible`, so it does not count as keyboard
      // use.
      onFocus: ({ target }: FocusEvent) => tell(target.matches(':focus-visible')),
      onBlur({ currentTarget, relatedTarget }: FocusEvent) {
        // React's `onBlur` also fires when the focus moves between buttons of the rail, which is
        // not leaving it.
        if (!currentTarget.contains(relatedTarget)) tell(false);
      },
    },
  };
}
