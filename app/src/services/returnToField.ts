import { readText, writeText } from '../storage/storedText';
import { findField, isUsable, putCaret, readCaret } from './caret';
import { listen } from './windowEvents';

const CARET_KEY = 'nefo-caret';
const MODULE = 'data-dashboard-card';

const LOOK_MS = 200;
/** Until then, all modules have loaded. */
const LOOKS = 50;

/** Whoever reloads the page in mid-sentence goes on there. The half-written texts themselves are kept as drafts. */
export function returnToField() {
  // Another listener takes the focus away before the page is hidden.
  listen('beforeunload', noteCaret);
  listen('pagehide', noteCaret);
  listen('pageshow', () => {
    const noted = readText(CARET_KEY, 'session');
    if (!noted) return;
    writeText(CARET_KEY, null, 'session');
    const { module, label, mention, ...caret } = JSON.parse(noted) as NotedCaret;
    // Takes the place of the field that was on the page before.
    const field = Object.assign(document.createElement('textarea'), { ariaLabel: label });
    field.dataset.boardMention = mention;

    let looks = 0;
    const timer = setInterval(() => {
      looks += 1;
      // Some pages begin with the caret in their empty field for new texts.
      if (readCaret(document.activeElement)?.text || looks > LOOKS) return clearInterval(timer);
      const view = document.querySelector(module) ?? document.body;
      const place = view.querySelector(caret.rows[0] ?? `[aria-label="${CSS.escape(label)}"]`);
      if (!place || !isUsable(place)) return;
      // An editor takes no focus from another field.
      (document.activeElement as HTMLElement | null)?.blur();
      // The editor of a task loads when the first one is opened.
      const found = findField(view, { ...caret, field });
      if (!found) return;
      clearInterval(timer);
      putCaret({ ...caret, field: found });
    }, LOOK_MS);
    window.addEventListener('pointerdown', () => clearInterval(timer), { once: true });
  });
}

type NotedCaret = ReturnType<typeof describe>;

function noteCaret() {
  const caret = readCaret(document.activeElement);
  if (!caret?.text) return;
  try {
    writeText(CARET_KEY, JSON.stringify(describe(caret)), 'session');
  } catch {
    // Without room for it, the caret isn't back.
  }
}

function describe({ field, ...caret }: NonNullable<ReturnType<typeof readCaret>>) {
  const module = field.closest(`[${MODULE}]`)?.getAttribute(MODULE);
  return {
    ...caret,
    module: `[${MODULE}="${module}"]`,
    label: field.ariaLabel ?? '',
    mention: field.dataset.boardMention ?? '',
  };
}
