import { flushSync } from 'react-dom';
import { getChangeCount } from '../hooks/useIsLatestUndo';
import { returnFocus, settlePage } from '../hooks/useModal';
import { type Caret, findField, isUsable, putCaret, readCaret } from './caret';
import { isTextEntryTarget } from './isTextEntryTarget';
import { swallow } from './keepPresses';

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

/** By then, the user has seen that something closes. */
const FADED_MS = 1000;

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
/** The text in a dialog where the user has written last. */
let answer: HTMLElement | null = null;

/**
 * While the user looks at another window or presses a control in mid-sentence, a field stays as it is: it doesn't hear
 * that it loses the focus and gets it back, and what was typed so far is stored by `usePageLeave`. Right after the press
 * it has the caret again, since browsers turn the input method off without one: the next Chinese word would begin with a
 * Latin letter.
 *
 * During the press, the control has the focus, because menus and questions close without it.
 */
export function stayInField() {
  /** The fields that don't know that the focus is elsewhere. */
  const left = new Set<Element>();
  /** The latest press in mid-sentence, until the user writes on. */
  let pressed: (Aside & { changes: number }) | null = null;
  /** When Escape closed what that press has opened. */
  let escapedAt = Number.NEGATIVE_INFINITY;

  listen('blur', ({ target }) => {
    if (target === window && isTextEntryTarget(document.activeElement))
      left.add(document.activeElement as Element);
  });
  listen('input', () => {
    // A finger that scrolls begins like a press, but the caret stays.
    if (document.activeElement === aside?.caret.field) aside = aside.before;
  });
  listen('keydown', (event) => {
    if (/^(Alt|Control|Meta|Shift)$/.test(event.key)) return;
    const press = pressed;
    pressed = null;
    if (event.target === aside?.caret.field) aside = aside.before;
    const isInText = isTextEntryTarget(event.target);
    const isForPress = isInText && press !== null && isMeantFor(press, event);
    const isEscape = event.key === 'Escape';
    // Whoever holds the key, or presses it again while a dialog fades out, means no words.
    const isRepeated = isEscape && !aside && event.timeStamp - escapedAt < FADED_MS;
    const escapesPress = isEscape && (isForPress || isRepeated || aside !== null);
    escapedAt = Number.NEGATIVE_INFINITY;
    if (isForPress) passOn(event, press.control);
    else if (isInText && isRepeated) swallow(event);
    if (escapesPress) escapedAt = event.timeStamp;
    if (isInText) return;

    if (press && isUndo(event) && getChangeCount() === press.changes) {
      // The newest change are the words that the press has stored.
      pressed = press;
      swallow(event);
    } else if (event.key.length === 1) {
      // After other keys, a space chooses what has the focus.
      const isTyped = !event.ctrlKey && !event.metaKey && (event.key !== ' ' || press);
      if (aside && isTyped) closeLayer(event.target);
      goOn();
    }
    // Another key, such as Escape, may still be meant for what the control has opened.
    else {
      setTimeout(() => {
        const focused = event.target as Element;
        if (aside && !focused.isConnected) aside = { ...aside, control: focused };
        goOn();
      });
    }
  });
  listen('pointerdown', ({ target }) => {
    const control = isAside(target) ? (target as Element).closest(CONTROL) : null;
    const caret = readCaret(document.activeElement);
    pressed = null;
    // Some controls leave the focus in the field.
    if (aside && (caret?.field === aside.caret.field || !aside.caret.field.isConnected)) {
      aside = aside.before;
    }
    if (control && caret && staysOpen(caret)) {
      aside = { caret, control, wasHidden: false, before: aside };
    } else if (aside && control) {
      const wasHidden = !isUsable(aside.caret.field);
      // What is chosen in a menu disappears with it.
      if (!control.closest(LAYER)) aside = { ...aside, control, wasHidden };
      // Whoever presses the page beside what the control has opened only closes that.
    } else if (aside && !isTextEntryTarget(target) && !isCovered(aside)) finish(null);
    if (!aside || !control) return;
    pressed = { ...aside, control, changes: getChangeCount() };
  });
  listen('pointerup', () => {
    // By then, what was typed so far is stored.
    if (pressed) pressed.changes = getChangeCount();
  });
  listen('focusout', (event) => {
    const field = event.target as HTMLElement;
    if (!isTextEntryTarget(field)) return;
    // A dialog may take a moment to load, and the caret is back in the field by then.
    const isLayer =
      (event.relatedTarget as Element | null)?.closest(LAYER) && !field.closest(LAYER);
    const caret = isLayer ? readCaret(field) : null;
    if (caret && staysOpen(caret) && field !== aside?.caret.field) {
      aside = { caret, control: field, wasHidden: false, before: aside };
    }
    const isPress = field === aside?.caret.field && !field.matches('.composer-field');
    if (!isPress && field !== document.activeElement) return;
    event.stopImmediatePropagation();
    left.add(field);
    if (isPress) window.dispatchEvent(new Event('lookaway'));
  });
  listen('focusin', (event) => {
    const target = event.target as Element;
    if (left.delete(target)) event.stopImmediatePropagation();
    if (target === aside?.caret.field) aside = aside.before;
    else if (isTextEntryTarget(target)) {
      if (!target.closest(ASIDE)) finish(target);
      else if (target.closest(LAYER)) answer = target as HTMLElement;
    }
    // What the control has opened gives the focus back.
    else if (aside && hasFocusBack(aside, target) && event.relatedTarget !== aside.caret.field) {
      setTimeout(goOn);
    }
  });
  listen('click', ({ target }) => {
    // A double click on a link opens the text around it. Else, what the control opens has taken the focus by then.
    setTimeout(goOn, (target as Element).closest('a') ? DOUBLE_PRESS_MS : 0);
  });

  function goOn() {
    if (!aside) return;
    const { control, wasHidden } = aside;
    // The name is finished.
    if (aside.before && !aside.caret.field.isConnected)
      aside = { ...aside.before, control, wasHidden };
    const { caret, before } = aside;
    const { activeElement: focused } = document;
    const isOnPress = hasFocusBack(aside, focused) ? !isOpen(control) : wasHidden;
    const isAway = isTextEntryTarget(focused) || isInLayer();
    if (isAway || !(isOnPress || focused === document.body)) return;
    // A dialog that has just closed may still cover the field.
    settlePage();
    // The field for a new text may be replaced by another one as soon as it is left.
    const field = caret.rows.length ? caret.field : findField(document.body, caret);
    if (!field || !isUsable(field)) return;
    aside = before;
    putCaret({ ...caret, field });
  }

  /** The fields hear now that they have lost the focus. */
  function finish(relatedTarget: Element | null) {
    const fields = [...left];
    left.clear();
    aside = null;
    for (const field of fields) {
      field.dispatchEvent(new FocusEvent('focusout', { bubbles: true, relatedTarget }));
    }
  }
}

/** What has the focus, or would have it without a press on a control in mid-sentence. */
export const findWrittenField = () => aside?.caret.field ?? document.activeElement;

/** Whether a press on a control leaves the field open. One for a name closes if it is still empty. */
const staysOpen = ({ field, text }: Caret) =>
  field.matches(`.composer-field, ${RECORD_TEXT}`) ||
  (text !== '' && field.matches(NAME) && !field.closest(LAYER));

/** Whether a press here leaves a half-written text open. */
export const isAside = (target: EventTarget | null) =>
  !isTextEntryTarget(target) &&
  (target as Element).closest(CONTROL) !== null &&
  !(target as Element).closest('[type=submit]');

/** Right after a press, Escape closes what that has opened, and undo takes back what it has changed, but no words. */
function isMeantFor({ caret, changes }: Aside & { changes: number }, event: KeyboardEvent) {
  // The control may have opened another text, or a large view with the same one.
  const isSame = readCaret(event.target as Element)?.text.trim() === caret.text.trim();
  return isSame && (event.key === 'Escape' || (isUndo(event) && getChangeCount() > changes));
}

const isUndo = ({ key, ctrlKey, metaKey }: KeyboardEvent) =>
  (ctrlKey || metaKey) && key.toLowerCase() === 'z';

function passOn(event: KeyboardEvent, control: Element) {
  swallow(event);
  const shown = control.isConnected ? control : document.body;
  // If the press has covered the control, as by a large view, only that is asked and nothing in it.
  const place = control.closest('[inert]') ? window : shown;
  place.dispatchEvent(new KeyboardEvent('keydown', event));
}

/** Whoever types on has only looked into what the control has opened. */
function closeLayer(focused: EventTarget | null) {
  const layer = (focused as Element).closest(LAYER);
  if (!layer || (focused as Element).closest('[data-takes-keys]')) return;
  if (layer.contains(answer)) return answer?.focus();
  const key = new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, cancelable: true });
  flushSync(() => layer.dispatchEvent(key));
  returnFocus();
}

/** If a press or a key has removed what had the focus, something beside it has that now. */
const hasFocusBack = ({ control }: Aside, focused: Element | null) =>
  focused === control || !control.isConnected;

/** A menu may close when the focus leaves its control, but a part of the page stays. */
const isOpen = (control: Element) =>
  control.ariaExpanded === 'true' && control.ariaHasPopup !== null;

const isCovered = ({ caret, control }: Aside) =>
  isOpen(control) ||
  caret.field.closest('[inert]') !== null ||
  isTextEntryTarget(document.activeElement) ||
  isInLayer();

/** Whether the focus is in a menu or a dialog. */
const isInLayer = () => Boolean(document.activeElement?.closest(LAYER));

/** Hears an event of the window before anything else does. */
export function listen<Type extends keyof WindowEventMap>(
  type: Type,
  hear: (event: WindowEventMap[Type]) => void,
) {
  window.addEventListener(type, hear, true);
}
