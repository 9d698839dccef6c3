import { type InputEvent, useRef } from 'react';
import { sendEdgeDockAction } from '../bridge/sendEdgeDockAction';

/** After a pause of this length, the panel closes without the pointer, as if nobody were writing. */
const PAUSE_MS = 5000;

/** Reports whether the user writes in the panel, which then stays open without the pointer. */
export function useWriting() {
  const isWriting = useRef(false);
  const pause = useRef(0);

  function tell(next: boolean) {
    clearTimeout(pause.current);
    if (next === isWriting.current) return;
    isWriting.current = next;
    void sendEdgeDockAction({ action: 'write', isWriting: next });
  }
  function write() {
    tell(true);
    pause.current = window.setTimeout(tell, PAUSE_MS, false);
  }

  return {
    onInput({ nativeEvent }: InputEvent) {
      // A word that is being composed may take longer.
      if (nativeEvent.isComposing) tell(true);
      else write();
    },
    onCompositionEnd: write,
    onBlur: () => tell(false),
  };
}
