import { type Caret, findField, putCaret, readCaret } from './caret';
import { isTextEntryTarget } from './isTextEntryTarget';

/** For this long after a press, a space goes on with the sentence. Later, it presses the control again. */
const SPACE_MS = 5000;

/**
 * Whoever presses a control in mid-sentence, such as the tag for the card that is being written, goes on in
 * the same field: the next letter takes the focus back to it. Until then the control keeps the focus,
 * because menus and questions close without it.
 */
export function keepCaret() {
  let left: (Caret & { view: Element | null; pressedAt: number }) | null = null;

  window.addEventListener(
    'pointerdown',
    ({ target, timeStamp: pressedAt }) => {
      const isControl = !isTextEntryTarget(target) && (target as Element).closest(CONTROLS);
      const focused = document.activeElement;
      const caret = isTextEntryTarget(focused) && readCaret(focused);
      // Without a caret, another control may have been pressed before this one.
      if (caret) left = { ...caret, view: caret.field.parentElement, pressedAt };
      else if (left) left.pressedAt = pressedAt;
      if (!isControl || (caret && !isSentence(caret))) left = null;
    },
    true,
  );
  window.addEventListener(
    'keydown',
    (event) => {
      const { key, target, timeStamp, ctrlKey, metaKey } = event;
      if (!left || /^(Shift|AltGraph|CapsLock)$/.test(key)) return;
      // A tab that was just chosen has nothing to do for Enter, which sends what is being written.
      const isSent = key === 'Enter' && (target as Element).matches('[role=tab]');
      const isText = (isSent || /^(.|Backspace)$/.test(key)) && !ctrlKey && !metaKey;
      const isPress = key === ' ' && timeStamp - left.pressedAt > SPACE_MS;
      const field = findField(left.view, left.field);
      const isMeantElsewhere = !isText || isPress || isTextEntryTarget(target);
      if (!isMeantElsewhere && field?.checkVisibility() && !field.closest('[inert]')) {
        putCaret({ ...left, field });
        // The browser writes the letter into the field, but for all others it would be a shortcut.
        event.stopImmediatePropagation();
        if (isSent) {
          event.preventDefault();
          field.dispatchEvent(
            new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }),
          );
        }
      }
      left = null;
    },
    true,
  );
}

/** With the rows and cards, since whoever looks something up in a task goes on, too. */
const CONTROLS = 'button, a, label, input, summary, li, article';

/** After a search, or after the minutes of a timer, keys are shortcuts again. */
const isSentence = ({ field }: Caret) =>
  !field.matches('[enterkeyhint=search]') && /\p{L}/u.test(field.value);
