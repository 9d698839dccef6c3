import { useCallback, useRef, useState } from 'react';
import { useKeyDown } from '../../hooks/useKeyDown';
import { isTextEntryTarget } from '../../writing/isTextEntryTarget';

/** Zen mode of a page. After each change, the button that starts or ends it gets the focus, unless the user is writing. */
export function useStandaloneZen() {
  const [isZen, setZen] = useState(false);
  const wantsFocus = useRef(false);
  // The button may be rendered later, together with a module that still loads.
  const button = useCallback((element: HTMLButtonElement | null) => {
    if (!element || !wantsFocus.current) return;
    wantsFocus.current = false;
    if (!isTextEntryTarget(document.activeElement)) element.focus();
  }, []);

  const toggle = () => {
    wantsFocus.current = true;
    setZen(!isZen);
  };
  const leave = (event: KeyboardEvent) => {
    if (event.key === 'Escape' && !event.defaultPrevented) toggle();
  };
  useKeyDown(leave, { isOn: isZen });

  return [isZen, toggle, button] as const;
}
