import { flushSync } from 'react-dom';
import { getChangeCount, isUndoKey } from '../hooks/useIsLatestUndo';
import { returnFocus } from '../hooks/useModal';
import { isUsable, readCaret } from './caret';
import { isTextEntryTarget } from './isTextEntryTarget';
import { findControl, findWrittenField, getAside, LAYER } from './stayInField';
import { listen, swallow } from './windowEvents';

/** By then, the user has seen that something closes. */
const FADED_MS = 1000;

/** What was pressed in mid-sentence, the text at that time, and how many changes there were right after it. */
type Press = { control: Element; text: string; changes: number; isUndone?: boolean };

/**
 * After a press in mid-sentence, Escape closes what that has opened, and undo takes back what it has changed, but they take
 * back no words. Whoever types on has only looked into what has opened.
 */
export function keysAfterPress() {
  /** The latest press, until the next key. */
  let latest: Press | null = null;
  /** When Escape closed what a press has opened. */
  let escapedAt = Number.NEGATIVE_INFINITY;
  /** The text in a dialog where the user has written last. */
  let answer: HTMLElement | null = null;

  listen('focusin', ({ target }) => {
    const field = target as HTMLElement;
    if (isTextEntryTarget(field) && field.closest(LAYER)) answer = field;
  });
  /** To be called when the press has stored what was typed so far, but has changed nothing yet. */
  const note = ({ target }: Event) => {
    const control = findControl(target);
    const text = getAside()?.caret.text;
    latest = control && text !== undefined ? { control, text, changes: getChangeCount() } : null;
  };
  listen('pointerup', (event) => {
    note(event);
    // A tap leaves the text, which is stored then, only after the finger was lifted.
    if (event.pointerType === 'touch')
      addEventListener('mouseup', note, { capture: true, once: true });
  });
  listen('keydown', (event) => {
    const { key, timeStamp } = event;
    // A key for a new shortcut is no word, and the sentence goes on after it.
    if (document.querySelector('[data-takes-keys=true]')) return;
    if (/^(Alt|Control|Meta|Shift)$/.test(key)) return;
    const press = latest;
    latest = null;
    const isInText = isTextEntryTarget(event.target);
    const isAway = findWrittenField() !== document.activeElement;
    const isForPress = press !== null && isMeantFor(press, event);
    // Whoever holds the key, or presses it again while a dialog fades out, means no words.
    const isRepeated = key === 'Escape' && !isAway && timeStamp - escapedAt < FADED_MS;
    const hasClosed = key === 'Escape' && (isForPress || isRepeated || isAway);
    escapedAt = hasClosed ? timeStamp : Number.NEGATIVE_INFINITY;
    // The newest change are the words that the press has stored.
    const undoesWords = !isInText && isUndoKey(event) && getChangeCount() === press?.changes;
    if (isForPress || undoesWords || (isRepeated && isInText)) swallow(event);
    if (isForPress) sendTo(press.control, event);
    if (undoesWords) latest = press;
    // Also the keys that redo this and undo it again.
    else if (isForPress && isUndoKey(event)) latest = { ...press, isUndone: !event.shiftKey };

    const focused = event.target as Element;
    // After other keys, a space chooses what has the focus, if that is more than the dialog itself.
    const isChoice = key === ' ' && !press && !focused.matches('[role=dialog]');
    const isTyped = key.length === 1 && !isCommand(event) && !isChoice;
    if (isAway && isTyped && !isInText) leaveLayer(focused, answer);
  });
}

function isMeantFor({ text, changes, isUndone = false }: Press, event: KeyboardEvent) {
  // The control may have opened another text, or a large view with the same one.
  const isSame = readCaret(event.target as Element)?.text.trim() === text.trim();
  const isForChange = isUndoKey(event) && event.shiftKey === isUndone && getChangeCount() > changes;
  return isSame && (event.key === 'Escape' || isForChange);
}

const isCommand = ({ ctrlKey, metaKey }: KeyboardEvent) => ctrlKey || metaKey;

function sendTo(control: Element, event: KeyboardEvent) {
  const shown = control.isConnected ? control : document.body;
  // If the press has covered the control, as by a large view, only that is asked and nothing in it.
  const place = control.closest('[inert]') ? window : shown;
  place.dispatchEvent(new KeyboardEvent('keydown', event));
}

/** A text that the layer asks for, such as a name. Neither a search nor a text of a module that is shown in it. */
const OWN_TEXT = ':read-write:not([inputmode], [enterkeyhint=search], .card *)';

function leaveLayer(focused: Element, answer: HTMLElement | null) {
  const layer = focused.closest(LAYER);
  if (!layer) return;
  const texts = [...layer.querySelectorAll<HTMLElement>(OWN_TEXT)];
  const field = layer.contains(answer) ? answer : texts.find(isUsable);
  if (field) return field.focus();
  const key = new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, cancelable: true });
  flushSync(() => layer.dispatchEvent(key));
  returnFocus();
  const next = document.activeElement;
  // A dialog may have been opened from another one.
  if (next && !layer.contains(next)) leaveLayer(next, answer);
}
