import { settlePage } from '../hooks/useModal';
import { type Caret, findField, isUsable, press, putCaret, readCaret } from './caret';
import { isTextEntryTarget } from './isTextEntryTarget';
import { returnToField } from './returnToField';
import { stayInField } from './stayInField';

/**
 * After a pause of this length, the user has seen that an editor is closed, and a space presses the control that has
 * the focus.
 */
const PAUSE_MS = 5000;

/** A space that follows a letter within this time stands between two words. */
const SPACE_MS = 1000;

type Writing = Caret & {
  module: Element;
  /** The control that was pressed since. */
  control?: Element;
  /** Set with it: what shows the text again if the control has hidden it. */
  waysBack?: readonly Element[];
};

/** With the rows, cards and days, since whoever looks something up in a task goes on, too. */
const CONTROLS =
  'button, a, label, input, summary, li, article, [role=slider], [draggable=true], [data-calendar-date], [data-timeline-date]';

/** Whoever searches or changes a date in mid-sentence goes on with the sentence. */
const ASIDE = 'input:is([enterkeyhint=search], [enterkeyhint=done])';

const MENU = '[data-menu], [role=menu], [role=listbox]';
const LAYER = `${MENU}, [role=dialog]`;
const MODULE = '.card, [data-board-fullscreen]';
/** Closes when the thought is sent, but often the next one follows. */
const THOUGHT = '[data-board-mention=thoughtDraft]:not([data-thought-id] *)';
const COMPOSER = '.composer-field:not([data-record-id] *)';

/**
 * An editor may close in mid-sentence, because the user presses a control or because another window removes the
 * record. The next letter then goes on at the same place. If that text is no longer shown, the letter begins a new
 * one in the module's own field, and without such a field it is at least no shortcut.
 *
 * Until then, a pressed control keeps the focus, because menus and questions close without it. Only a field for new
 * texts, which does not close, gets it back at once (`returnToField`).
 */
export function keepWriting() {
  stayInField();
  returnToField();
  let writing: Writing | null = null;
  let typedIn: Element | null = null;
  let actedAt = Number.NEGATIVE_INFINITY;
  let isAfterLetter = false;
  /** Where the user was writing before the focus went from the pressed control to what this has opened. */
  let covered: Writing | null = null;

  const note = () => {
    const caret = readCaret(document.activeElement);
    if (!caret || caret.field.matches(ASIDE)) return;
    writing = { ...caret, module: caret.field.closest(MODULE) ?? document.body };
  };
  listen('focusin', (event) => {
    const target = event.target as Element;
    // From a text in a card, the focus may only go to the card itself.
    const hasClosed = !target.contains(event.relatedTarget as Element | null);
    if (covered?.control && hasClosed && target.contains(covered.control)) return goOn(covered);
    // A menu closes before what was chosen in it happens.
    const hasOpened =
      writing?.control && !target.contains(writing.control) && !target.closest(MENU);
    if (hasOpened) covered ??= writing;
    note();
  });
  listen('input', ({ target, timeStamp }) => {
    // Choices and sliders tell their changes, too.
    if (!isTextEntryTarget(target)) return;
    typedIn = document.activeElement;
    actedAt = timeStamp;
    if (!typedIn?.closest(`${LAYER}, ${ASIDE}`)) covered = null;
    note();
  });
  listen('pointerdown', ({ target: pressed, timeStamp }) => {
    note();
    actedAt = timeStamp;
    isAfterLetter = false;
    const target = pressed as Element;
    if (target.closest('[type=submit]') && writing?.field.matches(THOUGHT)) return;
    const isOutside = !target.closest(LAYER) && !covered?.control?.closest('[inert]');
    const place = isOutside ? covered : null;
    if (isOutside) covered = null;
    const isEnd = isTextEntryTarget(target) || target.closest('[type=submit]');
    const control = target.closest(CONTROLS);
    const current = writing && isHalfWritten(writing) ? writing : place;
    if (isEnd) writing = null;
    // Whoever presses the page beside a panel only closes it.
    else if (!control) writing = place;
    else if (current) {
      // An entry of a menu disappears with it. What it opens gives the focus back to the menu's button.
      const opener = (control.closest(MENU) && current.control) || control;
      const waysBack = current.module.contains(control) ? listWaysBack(control) : [];
      writing = { ...current, control: opener, waysBack };
    } else writing = null;
  });
  listen('keydown', (event) => {
    const { key, timeStamp, shiftKey } = event;
    const { isText, isEnter, isEdit } = readKey(event);
    const target = event.target as Element;
    const pause = timeStamp - actedAt;
    const isBetweenWords = key === ' ' && isAfterLetter && pause < SPACE_MS;
    actedAt = timeStamp;
    isAfterLetter = isBetweenWords || (isText && key !== ' ');

    const isInField = isTextEntryTarget(target);
    // What the control has opened is closed, but the focus has not returned to it, as after the renaming of a tab.
    const isClosed = covered && !covered.control?.closest('[inert]') && !target.closest(LAYER);
    if (isClosed && !isInField) [writing, covered] = [covered, null];
    const goesOn = target.matches(key === 'Enter' ? `${ASIDE}, ${THOUGHT}` : ASIDE);
    const isFinished = isInField && /^(Enter|Escape)$/.test(key) && !goesOn;
    const isForgotten = pause > PAUSE_MS && writing && !(writing.text && isOpen(writing));
    if (isFinished || isForgotten || key === 'Tab') writing = null;
    if (key === 'Tab') covered = null;
    if (isInField) return;

    // A tab that was just chosen has nothing to do for Enter.
    const canPress = key === ' ' || (isEnter && !target.matches('[role=tab]'));
    // No thought begins with these keys, and in a menu or dialog they press what has the focus.
    const isPress = canPress && (pause > PAUSE_MS || !writing?.text || target.closest(LAYER));
    // Whoever has gone on to another button presses that by Enter.
    const hasStayed = target === document.body || target.contains(writing?.control ?? null);
    const isSent = isEnter && writing?.control !== undefined && hasStayed;
    const isMeant = (isText || isSent || isEdit) && !isPress && !writing?.module.closest('[inert]');
    const caret = writing && isMeant && (findPlace(writing) ?? goBack(writing));
    // Whoever has closed a form by its button has finished.
    const isLost = writing && isMeant && !isEdit && !(writing.waysBack && !writing.rows.length);
    if (!caret && !isLost && !isBetweenWords) return;
    // The browser writes a letter into the field, but for all others it would be a shortcut.
    event.stopImmediatePropagation();
    if (!caret) return event.preventDefault();
    putCaret(caret);
    if (!isEnter) return;
    const enter = new KeyboardEvent('keydown', { key, shiftKey, bubbles: true, cancelable: true });
    if (!caret.field.dispatchEvent(enter)) event.preventDefault();
  });

  /** What closes gives the focus back to the control that opened it. Whoever pressed that in mid-sentence writes on. */
  function goOn(place: Writing) {
    covered = null;
    // The focus may return while React renders. No editor can be opened then.
    queueMicrotask(() => {
      settlePage();
      const caret = findPlace(place);
      if (!caret) return;
      putCaret(caret);
      // The editor may be another one, but its text is still half-written.
      typedIn = caret.field;
    });
  }

  /**
   * Not the minutes of a timer, and no text that was only opened. But whoever ticks something or chooses a day with the
   * caret in an empty field for a new text still means that field.
   */
  const isHalfWritten = ({ text, field, rows }: Writing) =>
    field.matches('.composer-field') ||
    (/\p{L}/u.test(text) && (typedIn === field || !rows.length));
}

function readKey({ key, ctrlKey, metaKey }: KeyboardEvent) {
  const isCommand = ctrlKey || metaKey;
  return {
    isText: !isCommand && /^(.|Backspace)$/u.test(key),
    isEnter: !isCommand && key === 'Enter',
    /** A paste, or a whole word that is deleted. */
    isEdit: isCommand && /^(v|Backspace)$/i.test(key),
  };
}

/** The field for a new text may be replaced by another one, for example when its tools have loaded. */
const isOpen = (writing: Writing) =>
  writing.field.isConnected || (!writing.rows.length && findPlace(writing) !== undefined);

function findPlace(writing: Writing): Caret | undefined {
  const { module, rows } = writing;
  // A module's large view disappears when it is closed.
  const field = findField(module.isConnected ? module : document.body, writing);
  if (field && isUsable(field)) return { ...writing, field };
  const composer = rows.length ? readCaret(module.querySelector(COMPOSER)) : null;
  if (!composer || !isUsable(composer.field)) return;
  const { length } = composer.text;
  return { ...composer, start: length, end: length };
}

/** The control itself, if it shows and hides a part of the module, or what was chosen in its place before. */
function listWaysBack(control: Element): Element[] {
  if (!control.matches('[aria-pressed]:not([data-record-id] *)')) return [];
  const chosen = control.parentElement?.querySelectorAll('[aria-pressed=true]') ?? [];
  return [...new Set([control, ...chosen])];
}

function goBack(writing: Writing): Caret | undefined {
  for (const control of writing.waysBack ?? []) {
    press(control);
    const place = findPlace(writing);
    if (place) return place;
  }
}

function listen<Type extends keyof WindowEventMap>(
  type: Type,
  hear: (event: WindowEventMap[Type]) => void,
) {
  window.addEventListener(type, hear, true);
}
