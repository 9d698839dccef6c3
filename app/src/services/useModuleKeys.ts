import { type RefObject, useEffect, useEffectEvent } from 'react';
import { isTextEntryTarget } from './isTextEntryTarget';

/**
 * Hears keys that are pressed anywhere in the window but in a text. A module that is shown a second
 * time over its card stays silent in there, as does one under a dialog.
 */
export function useModuleKeys(
  moduleRef: RefObject<Element | null>,
  onKeyDown: (event: KeyboardEvent) => void,
) {
  const press = useEffectEvent((event: KeyboardEvent) => {
    const isCovered = moduleRef.current?.closest('[inert]');
    if (!isCovered && !event.defaultPrevented && !isTextEntryTarget(event.target)) onKeyDown(event);
  });
  useEffect(() => {
    const hear = (event: KeyboardEvent) => press(event);
    window.addEventListener('keydown', hear, true);
    return () => window.removeEventListener('keydown', hear, true);
  }, []);
}
