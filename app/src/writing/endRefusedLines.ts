import { flushSync } from 'react-dom';
import { type Caret, readCaret } from './caret';
import { listen } from './windowEvents';

/**
 * A text that could not be stored stays in its field. Whoever sends one thought after the other may not see that, so the
 * next one begins on a new line.
 */
export function endRefusedLines() {
  let sent: Caret | null = null;
  listen('keydown', ({ key, target }) => {
    if (key === 'Enter') sent = readCaret(target as Element);
  });
  listen('submit', ({ target }) => {
    sent = readCaret((target as Element).querySelector(':read-write'));
  });
  listen('nefo-sync-toast', ({ detail }) => {
    if (detail?.scope === 'local') queueMicrotask(() => sent && endLine(sent));
  });
}

function endLine({ field, text }: Caret) {
  // If only something else could not be stored, the text leaves its field now.
  flushSync(() => {});
  if (field !== document.activeElement || field.value !== text || !/\S$/.test(text)) return;
  if (field.closest('form:has([type=submit])')) {
    // On phones, every word is being composed. The next one would replace it.
    field.blur();
    field.focus({ preventScroll: true });
  }
  field.setSelectionRange(text.length, text.length);
  document.execCommand('insertText', false, field.matches('input') ? ' ' : '\n');
}
