import type { RefObject } from 'react';
import { useKeyDown } from '../hooks/useKeyDown';
import { isTextEntryTarget } from '../writing/isTextEntryTarget';

/**
 * Handles keys pressed anywhere in the window, except in texts. A module that is covered by a
 * dialog or by its own large view ignores them. `untouched` selects fields in which nobody has typed yet,
 * where the keys work, too.
 */
export function useModuleKeys(
  moduleRef: RefObject<Element | null>,
  onKeyDown: (event: KeyboardEvent) => void,
  untouched?: string,
) {
  const press = (event: KeyboardEvent) => {
    const isCovered = moduleRef.current?.closest('[inert]');
    const field = isTextEntryTarget(event.target) && (event.target as Element);
    const isWriting = field && !(untouched && field.matches(untouched));
    if (!isCovered && !event.defaultPrevented && !isWriting) onKeyDown(event);
  };
  useKeyDown(press, { capture: true });
}
