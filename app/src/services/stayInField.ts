import { settlePage } from '../hooks/useModal';
import { type Caret, isUsable, putCaret, readCaret } from './caret';
import { isTextEntryTarget } from './isTextEntryTarget';

/** What is pressed in mid-sentence without an end to it. Who presses a row, a card or the page has finished. */
export const CONTROL = 'button, a, label, summary, input, [role=slider]';

/** These can be stored without an end to the editing, by `usePageLeave`. */
export const RECORD_TEXT = '[data-record-id] :is(textarea, [contenteditable=true])';

export const LAYER = '[data-menu], [role=menu], [role=listbox], [role=dialog]';

/** Where the user was writing, and what was pressed then. */
type Aside = { caret: Caret; control: Element };

/**
 * While the user looks at another window or presses a control in mid-sentence, a field stays as it is: it doesn't hear
 * that it loses the focus and gets it back, and what was typed so far is stored by `usePageLeave`. Right after the press
 * it has the caret again, since browsers turn the input method off without one: the next Chinese word would begin with a
 * Latin letter.
 *
 * During the press, the control has the focus, because menus and questions close without it.
 */
export function stayInField() {
  /** The field that doesn't know that the focus is elsewhere. */
  let left: Element | null = null;
  let typedIn: Element | null = null;
  let aside: Aside | null = null;
  /** The control that was pressed last, until the user writes on. */
  let pressed: Element | null = null;

  listen('blur', ({ target }) => {
    if (target === window && isTextEntryTarget(document.activeElement))
      left = document.activeElement;
  });
  listen('input', ({ target }) => {
    if (!isTextEntryTarget(target)) return;
    typedIn = document.activeElement;
    // A finger that scrolls begins like a press, but the caret stays.
    if (typedIn === aside?.caret.field) aside = null;
  });
  listen('keydown', (event) => {
    if (/^(Alt|Control|Meta|Shift)$/.test(event.key)) return;
    const control = pressed;
    pressed = null;
    if (aside && !isTextEntryTarget(event.target)) {
      // The key may still be meant for what the control has opened, such as Escape.
      if (event.key.length > 1) return void setTimeout(goOn);
      return goOn();
    }
    if (!control || !isTakeBack(event)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    const place = control.isConnected ? control : document.body;
    place.dispatchEvent(new KeyboardEvent('keydown', event));
  });
  listen('pointerdown', ({ target }) => {
    pressed = null;
    const control = isAside(target) ? (target as Element).closest(CONTROL) : null;
    const caret = readCaret(document.activeElement);
    if (!aside) {
      if (control && caret && isHalfWritten(caret.field)) aside = { caret, control };
    } else if (control) {
      // What is chosen in a menu disappears with it.
      if (!control.closest(LAYER)) aside = { ...aside, control };
      // Whoever presses the page beside what the control has opened only closes that.
    } else if (!isTextEntryTarget(target) && !isCovered(aside)) finish(null);
  });
  listen('focusout', (event) => {
    const field = event.target as HTMLElement;
    if (!isTextEntryTarget(field)) return;
    // A dialog may take a moment to load, and the caret is back in the field by then.
    const isLayer =
      (event.relatedTarget as Element | null)?.closest(LAYER) && !field.closest(LAYER);
    const caret = isLayer && isHalfWritten(field) && readCaret(field);
    if (caret) aside ??= { caret, control: field };
    const isPress = field === aside?.caret.field && !field.matches('.composer-field');
    if (!isPress && field !== document.activeElement) return;
    event.stopImmediatePropagation();
    left = field;
    if (isPress) window.dispatchEvent(new Event('lookaway'));
  });
  listen('focusin', (event) => {
    const target = event.target as Element;
    if (target === left) {
      left = null;
      event.stopImmediatePropagation();
    }
    if (target === aside?.caret.field) aside = null;
    else if (isTextEntryTarget(target) && !target.closest(`input, ${LAYER}`)) finish(target);
    // What the control has opened gives the focus back.
    else if (target === aside?.control && event.relatedTarget !== aside.caret.field) {
      setTimeout(goOn);
    }
  });
  // By then, what the control opens has taken the focus.
  listen('click', () => void setTimeout(goOn));

  function goOn() {
    if (!aside) return;
    const { caret, control } = aside;
    const { activeElement: focused } = document;
    const isFree = focused === document.body || (focused === control && !isOpen(control));
    if (!isFree) return;
    // A dialog that has just closed may still cover the field.
    settlePage();
    if (!isUsable(caret.field)) return;
    aside = null;
    pressed = control;
    putCaret(caret);
  }

  /** The field hears now that it has lost the focus. */
  function finish(relatedTarget: Element | null) {
    const field = left;
    left = null;
    aside = null;
    field?.dispatchEvent(new FocusEvent('focusout', { bubbles: true, relatedTarget }));
  }

  const isHalfWritten = (field: Element) =>
    field.matches('.composer-field') || (field === typedIn && field.matches(RECORD_TEXT));
}

/** Whether a press here leaves a half-written text open. */
export const isAside = (target: EventTarget | null) =>
  !isTextEntryTarget(target) &&
  (target as Element).closest(CONTROL) !== null &&
  !(target as Element).closest('[type=submit]');

/** Right after a press, these keys mean what was pressed, and no words. */
const isTakeBack = ({ key, ctrlKey, metaKey }: KeyboardEvent) =>
  key === 'Escape' || ((ctrlKey || metaKey) && key.toLowerCase() === 'z');

const isOpen = (control: Element) => control.ariaExpanded === 'true';

const isCovered = ({ caret, control }: Aside) =>
  isOpen(control) ||
  caret.field.closest('[inert]') !== null ||
  isTextEntryTarget(document.activeElement) ||
  isInLayer();

/** Whether the focus is in a menu or a dialog. */
export const isInLayer = () => Boolean(document.activeElement?.closest(LAYER));

/** Hears an event of the window before anything else does. */
export function listen<Type extends keyof WindowEventMap>(
  type: Type,
  hear: (event: WindowEventMap[Type]) => void,
) {
  window.addEventListener(type, hear, true);
}
