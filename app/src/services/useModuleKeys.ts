import type { RefObject } from 'react';
import { useKeyDown } from '../hooks/useKeyDown';
import { isTextEntryTarget } from './isTextEntryTarget';

/**
 * Handles keys pressed anywhere in the window, except in texts. A module that is covered by a
 * dialog or by its own large view ignores them.
 */
export function useModuleKeys(
  moduleRef: RefObject<Element | null>,
  onKeyDown: (event: KeyboardEvent) => void,
) {
  const press = (event: KeyboardEvent) => {
    const isCovered = moduleRef.current?.closest('[inert]');
    if (!isCovered && !event.defaultPrevented && !isTextEntryTarget(event.target)) onKeyDown(event);
  };
  useKeyDown(press, { capture: true });
}
