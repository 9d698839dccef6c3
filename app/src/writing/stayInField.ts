import { settlePage } from '../hooks/useModal';
import { type Caret, findField, isUsable, putCaret, readCaret } from './caret';
import { isTextEntryTarget } from './isTextEntryTarget';
import { keepFieldOpen, leaveFields } from './keepFieldOpen';
import { listen } from './windowEvents';

/** What is pressed in mid-sentence without an end to it. Who presses a row, a card or the page has finished. */
export const CONTROL = 'button, a, label, summary, input, [role=slider]';

/** These can be stored without an end to the editing, by `usePageLeave`. */
export const RECORD_TEXT = '[data-record-id] :is(textarea, [contenteditable=true])';

export const LAYER = '[data-menu], [role=menu], [role=listbox], [role=dialog]';

/** Who names a tab, searches or answers a dialog goes on with the sentence. */
const ASIDE = `input:not(.composer-field), ${LAYER}`;

/** Not a number, and nothing that is only shown. */
const TEXT = ':read-write:not([inputmode])';

/** Two presses that follow each other within this time may be a double click. */
export const DOUBLE_PRESS_MS = 500;

type Aside = {
  /** Where the user was writing. */
  caret: Caret;
  /** Whether that is a dialog's text, and not one of the page. */
  isInLayer: boolean;
  /** What was pressed then. */
  control: Element;
  /** Whether the field was out of sight by that time. */
  wasHidden: boolean;
  /** The sentence that waits until a name is written. */
  before: Aside | null;
};
let aside: Aside | null = null;

/** Where the latest key was Enter or Escape, which ends a search. */
let ended: EventTarget | null = null;

/**
 * Right after a press on a control in mid-sentence, the field has the caret again, since browsers turn the input method
 * off without one: the next Chinese word would begin with a Latin letter. Until then, the control has the focus, because
 * menus and questions close without it.
 */
export function stayInField() {
  // Some controls leave the caret in the field, and so does a finger that scrolls.
  for (const type of ['input', 'keydown', 'pointerdown'] as const) {
    listen(type, () => {
      if (document.activeElement === aside?.caret.field) aside = aside.before;
    });
  }
  listen('pointerdown', ({ target }) => {
    const control = findControl(target);
    const caret = readCaret(document.activeElement);
    if (aside && !aside.caret.field.isConnected) aside = aside.before;
    if (control && caret && staysOpen(caret)) {
      putAside(caret, control);
    } else if (aside && control) {
      const wasHidden = !isUsable(aside.caret.field);
      // What is chosen in a menu disappears with it.
      if (!control.closest(LAYER)) aside = { ...aside, control, wasHidden };
      // Whoever presses the page beside what the control has opened only closes that.
    } else if (aside && !isTextEntryTarget(target) && !isCovered(aside)) finish(null);
  });
  listen('click', ({ target }) => {
    // A double click on a link opens the text around it. Else, what the control opens has taken the focus by then.
    setTimeout(goOn, (target as Element).closest('a') ? DOUBLE_PRESS_MS : 0);
  });
  listen('keydown', (event) => {
    const { key, target } = event;
    ended = /^(Enter|Escape)$/.test(key) ? target : null;
    if (isTextEntryTarget(target)) return;
    if (key.length === 1) {
      goOn(true);
      // The browser writes a letter into the field, but for all others it would be a shortcut.
      const isText = isTextEntryTarget(document.activeElement) && !event.ctrlKey && !event.metaKey;
      return isText && event.stopImmediatePropagation();
    }
    // Another key, such as Escape, may still be meant for what the control has opened.
    setTimeout(() => {
      const focused = target as Element;
      if (aside && focused.isConnected === false) aside = { ...aside, control: focused };
      goOn();
    });
  });
  listen('focusout', ({ target, relatedTarget }) => {
    const field = target as Element;
    // A dialog may take a moment to load, and the caret is back in the field by then.
    const caret = isOver(relatedTarget as Element | null, field) ? readCaret(field) : null;
    if (caret && staysOpen(caret) && field !== aside?.caret.field) {
      putAside(caret, field);
    }
  });
  listen('focusin', (event) => {
    const target = event.target as Element;
    if (target === aside?.caret.field) aside = aside.before;
    else if (isTextEntryTarget(target) && !target.closest(ASIDE)) finish(target);
    // What the control has opened gives the focus back.
    else if (aside && event.relatedTarget !== aside.caret.field) setTimeout(goOn);
  });
  keepFieldOpen((field) => field === aside?.caret.field);
}

function putAside(caret: Caret, control: Element) {
  const isInLayer = caret.field.closest(LAYER) !== null;
  aside = { caret, isInLayer, control, wasHidden: false, before: aside };
}

/** Whoever types on has only looked into a menu, which stays open until then. */
function goOn(isTyped = false) {
  if (!aside || isElsewhere(aside.caret)) return;
  // A dialog that has just closed may still cover the field.
  settlePage();
  const { control, wasHidden } = aside;
  // The name is finished, or its dialog is closed.
  if ((aside.before || aside.isInLayer) && !isUsable(aside.caret.field))
    aside = aside.before && { ...aside.before, control, wasHidden };
  if (!aside) return;
  const { caret, before } = aside;
  const { activeElement: focused } = document;
  // If a press or a key has removed what had the focus, something beside it has that now.
  const isBack = focused === control || !isUsable(control);
  const isOnPress = isBack ? isTyped || !isOpen(control) : wasHidden;
  if (!isOnPress && focused !== document.body) return;
  // The field for a new text may be replaced by another one as soon as it is left.
  const field = caret.rows.length ? caret.field : findField(document.body, caret);
  if (!field || !isUsable(field)) return;
  aside = before;
  putCaret({ ...caret, field });
}

function finish(next: Element | null) {
  aside = null;
  leaveFields(next);
}

/** Null if the caret is where the user writes. */
export const getAside = () => aside;

/** What has the focus, or would have it without a press on a control in mid-sentence. */
export const findWrittenField = () => aside?.caret.field ?? document.activeElement;

/** Whether a press on a control leaves the field open. One for a name closes if it is still empty. */
const staysOpen = ({ field, text }: Caret) =>
  field.matches(`.composer-field, ${RECORD_TEXT}`) ||
  (text !== '' && field.matches(TEXT) && !(field === ended && field.enterKeyHint === 'search'));

/** What a press here reaches, if it leaves a half-written text open. */
export function findControl(target: EventTarget | null): Element | null {
  const control = (target as Element).closest(CONTROL);
  return isTextEntryTarget(target) || control?.matches('[type=submit]') ? null : control;
}

/** A menu may close when the focus leaves its control, but a part of the page stays. */
const isOpen = (control: Element) =>
  control.ariaExpanded === 'true' && control.ariaHasPopup !== null;

const isCovered = ({ caret, control }: Aside) =>
  isOpen(control) || caret.field.closest('[inert]') !== null || isElsewhere(caret);

/** Whether the next key is for something else: another text, a menu or a dialog over the field, or a new shortcut. */
function isElsewhere({ field }: Caret): boolean {
  const { activeElement: focused } = document;
  const takesKeys =
    isTextEntryTarget(focused) || focused?.closest('[data-takes-keys=true]') != null;
  return takesKeys || isOver(focused, field);
}

/** Whether the element belongs to a menu or a dialog that has opened over the field. */
function isOver(element: Element | null, field: Element): boolean {
  const layer = element?.closest(LAYER);
  return layer != null && !layer.contains(field);
}
