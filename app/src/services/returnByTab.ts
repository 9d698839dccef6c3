import { type Caret, findField, isUsable, putCaret, readCaret } from './caret';
import { listen, swallow } from './windowEvents';

/** The text that the latest key has left. */
type Left = Caret & { isBackward: boolean; module: Element };

/**
 * Whoever leaves a text by Tab and comes back at once goes on there. Its editor may have closed meanwhile, the key may be
 * a shortcut, and browsers select a whole input, so that the next letter would replace it.
 */
export function returnByTab() {
  let left: Left | null = null;
  listen('pointerdown', () => {
    left = null;
  });
  listen('keydown', (event) => {
    if (event.key === 'Shift') return;
    const former = left;
    left = event.key === 'Tab' ? readLeft(event) : null;
    const isReturn = event.key === 'Tab' && former?.isBackward === !event.shiftKey;
    if (!isReturn || former.field === document.activeElement) return;
    const field = findField(former.module, former);
    if (!field || !isUsable(field)) return;
    left = null;
    swallow(event);
    putCaret({ ...former, field });
  });
}

function readLeft({ shiftKey }: KeyboardEvent): Left | null {
  const caret = readCaret(document.activeElement);
  if (!caret?.text) return null;
  const module = caret.field.closest('.card') ?? document.body;
  return { ...caret, isBackward: shiftKey, module };
}
