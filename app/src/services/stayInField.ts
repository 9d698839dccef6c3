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

/** Also a date, but no search and no number. */
const NAME = 'input:not([enterkeyhint=search], [inputmode])';

/** Two presses that follow each other within this time may be a double click. */
export const DOUBLE_PRESS_MS = 500;

type Aside = {
  /** Where the user was writing. */
  caret: Caret;
  /** What was pressed then. */
  control: Element;
  /** Whether the field was out of sight by that time. */
  wasHidden: boolean;
  /** The sentence that waits until a name is written. */
  before: Aside | null;
};
let aside: Aside | null = null;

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
      aside = { caret, control, wasHidden: false, before: aside };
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
  listen('keydown', ({ key, target }) => {
    if (isTextEntryTarget(target)) return;
    if (key.length === 1) return goOn();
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
    const isLayer = (relatedTarget as Element | null)?.closest(LAYER) && !field.closest(LAYER);
    const caret = isLayer ? readCaret(field) : null;
    if (caret && staysOpen(caret) && field !== aside?.caret.field) {
      aside = { caret, control: field, wasHidden: false, before: aside };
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

function goOn() {
  if (!aside) return;
  const { control, wasHidden } = aside;
  // The name is finished.
  if (aside.before && !aside.caret.field.isConnected)
    aside = { ...aside.before, control, wasHidden };
  const { caret, before } = aside;
  const { activeElement: focused } = document;
  // If a press or a key has removed what had the focus, something beside it has that now.
  const isBack = focused === control || !control.isConnected;
  const isOnPress = isBack ? !isOpen(control) : wasHidden;
  if (isElsewhere() || !(isOnPress || focused === document.body)) return;
  // A dialog that has just closed may still cover the field.
  settlePage();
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
  (text !== '' && field.matches(NAME) && !field.closest(LAYER));

/** What a press here reaches, if it leaves a half-written text open. */
export function findControl(target: EventTarget | null): Element | null {
  const control = (target as Element).closest(CONTROL);
  return isTextEntryTarget(target) || control?.matches('[type=submit]') ? null : control;
}

/** A menu may close when the focus leaves its control, but a part of the page stays. */
const isOpen = (control: Element) =>
  control.ariaExpanded === 'true' && control.ariaHasPopup !== null;

const isCovered = ({ caret, control }: Aside) =>
  isOpen(control) || caret.field.closest('[inert]') !== null || isElsewhere();

/** Whether the user writes somewhere else, or chooses something in a menu or a dialog. */
const isElsewhere = () =>
  isTextEntryTarget(document.activeElement) || document.activeElement?.closest(LAYER) != null;
