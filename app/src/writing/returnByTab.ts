import { type Caret, findField, isUsable, putCaret, readCaret } from './caret';
import { listen, swallow } from './windowEvents';

/** A text that was left, and how many times Tab has led on from it. */
type Left = Caret & { steps: number; module: Element };

/**
 * Whoever leaves a text by Tab and comes back by Tab goes on there. Its editor may have closed meanwhile, the key may be a
 * shortcut, and browsers select a whole input, so that the next letter would replace it.
 */
export function returnByTab() {
  let left: Left[] = [];
  listen('pointerdown', () => {
    left = [];
  });
  listen('keydown', (event) => {
    if (event.key === 'Shift') return;
    if (event.key !== 'Tab') {
      left = [];
      return;
    }
    const step = event.shiftKey ? -1 : 1;
    const others = left.filter(({ field }) => field !== document.activeElement);
    const former = others.find(({ steps }) => steps === -step);
    left = [...others.filter((text) => text !== former), ...readLeft()].map((text) => ({
      ...text,
      steps: text.steps + step,
    }));
    const field = former && findField(former.module, former);
    if (!field || !isUsable(field)) return;
    swallow(event);
    putCaret({ ...former, field });
  });
}

function readLeft(): Left[] {
  const caret = readCaret(document.activeElement);
  if (!caret?.text) return [];
  return [{ ...caret, steps: 0, module: caret.field.closest('.card') ?? document.body }];
}
