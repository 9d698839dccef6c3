import { returnFocus, settlePage } from '../hooks/useModal';
import { type Caret, findComposer, findField, isUsable, press, putCaret, readCaret } from './caret';
import { isTextEntryTarget } from './isTextEntryTarget';
import { SAME_PLACE_PX } from './keepPresses';
import { keysAfterPress } from './keysAfterPress';
import { returnByTab } from './returnByTab';
import { CONTROL, DOUBLE_PRESS_MS, LAYER, stayInField } from './stayInField';
import { listen } from './windowEvents';

/**
 * After a pause of this length, the user has seen that an editor is closed, and a space presses the control that has
 * the focus.
 */
const PAUSE_MS = 5000;

/** A space that follows a letter within this time stands between two words. */
const SPACE_MS = 1000;

type Writing = Caret & {
  module: Element;
  /** Set after a press on a control: what shows the text again if that has hidden it. */
  waysBack?: readonly Element[];
};

/** With the rows, cards and days, since whoever looks something up in a task goes on, too. */
const CONTROLS = `${CONTROL}, [role=button], li, article, [draggable=true], [data-calendar-date], [data-timeline-date]`;

/** Whoever searches or changes a date in mid-sentence goes on with the sentence. */
const ASIDE = 'input:is([enterkeyhint=search], [enterkeyhint=done])';

const MODULE = '.card, [data-board-fullscreen]';
/** Closes when the thought is sent, but often the next one follows. */
const THOUGHT = '[data-board-mention=thoughtDraft]:not([data-thought-id] *)';
const NEW_TEXT = `.composer-field, ${THOUGHT}`;

let writing: Writing | null = null;
let actedAt = Number.NEGATIVE_INFINITY;

/** The text in which the next letter goes on, though the caret is not there. */
export function findWriting(): Writing | null {
  if (!writing || isForgotten(performance.now() - actedAt)) return null;
  // The field for a name is gone when that is written.
  return writing.rows.length || isOpen(writing) ? writing : null;
}

/**
 * An editor may close in mid-sentence, because the user presses a row or another tab or because another window removes the
 * record. The next letter then goes on at the same place. If that text is no longer shown, the letter begins a new
 * one in the module's own field, and without such a field it is at least no shortcut.
 *
 * Most presses close no editor: see `stayInField`.
 */
export function keepWriting() {
  returnByTab();
  keysAfterPress();
  stayInField();
  /** The new text that the latest key, Escape, has closed. A space opens it again and stands between two words. */
  let escaped: Writing | null = null;
  let latest = { x: 0, y: 0, timeStamp: Number.NEGATIVE_INFINITY };
  /** Whether the latest press came in mid-sentence. */
  let hadCaret = false;
  let isAfterLetter = false;
  let left: FocusEvent | null = null;

  /** Answers whether the caret is in a half-written text. */
  const note = () => {
    const caret = readCaret(document.activeElement);
    // Whoever only looks into another text still means the half-written one.
    if (!caret || !isHalfWritten(caret) || caret.field.matches(ASIDE)) return false;
    const place = caret.field.closest(`${MODULE}, ${LAYER}`) ?? document.body;
    if (place.matches(LAYER)) return false;
    writing = { ...caret, module: place };
    return true;
  };
  /** Whether a menu or a dialog lies over the text. A preview holds a module with texts of its own. */
  const isOver = (element: Element | null) => {
    const layer = element?.closest(LAYER);
    return Boolean(layer) && !(writing && layer?.contains(writing.module));
  };
  listen('input', ({ target, timeStamp }) => {
    // Choices and sliders tell their changes, too.
    if (!isTextEntryTarget(target)) return;
    actedAt = timeStamp;
    note();
  });
  const returnCaret = () =>
    setTimeout(() => {
      if (!writing || writing.field === document.activeElement) return;
      const caret = findPlace(writing);
      if (caret) putCaret(caret);
    });
  // What is dragged away from its place doesn't say that the drag ends.
  for (const type of ['drop', 'dragend'] as const) listen(type, () => hadCaret && returnCaret());
  listen('focusout', (event) => {
    left = event;
  });
  // A press on a playing video gives the keyboard to its frame, and the page hears no more of it than this.
  listen('blur', ({ target, timeStamp }) => {
    if (target !== window || !document.activeElement?.matches('iframe')) return;
    const isJustLeft = left?.target === writing?.field && timeStamp - (left?.timeStamp ?? 0) < 100;
    if (isJustLeft) returnCaret();
  });
  listen('pointerdown', (event) => {
    const { timeStamp } = event;
    hadCaret = note();
    const isNear = Math.hypot(event.x - latest.x, event.y - latest.y) < SAME_PLACE_PX;
    const isDouble = isNear && timeStamp - latest.timeStamp < DOUBLE_PRESS_MS;
    latest = event;
    actedAt = timeStamp;
    escaped = null;
    isAfterLetter = false;
    const target = event.target as Element;
    if (isOver(target) || isOver(document.activeElement)) return;
    const control = target.closest(CONTROLS);
    // What the first press of a double click fell on may be gone.
    if (!control && isDouble) return;
    const isEnd = !control || isTextEntryTarget(target) || target.closest('[type=submit]');
    if (isEnd) writing = null;
    else if (writing) {
      const waysBack = writing.module.contains(control) ? listWaysBack(control) : [];
      writing = { ...writing, waysBack: waysBack.length ? waysBack : (writing.waysBack ?? []) };
    }
  });
  // By then, a press on the thought's button has ended all other texts and put the caret here.
  listen('submit', () => void (document.activeElement?.matches(THOUGHT) && note()));
  listen('keydown', (event) => {
    const { key, timeStamp } = event;
    const { isText, isEdit } = readKey(event);
    const target = event.target as Element;
    const pause = timeStamp - actedAt;
    const isBetweenWords = key === ' ' && isAfterLetter && pause < SPACE_MS;
    actedAt = timeStamp;
    isAfterLetter = isBetweenWords || (isText && key !== ' ');

    const isInField = isTextEntryTarget(target);
    const goesOn = key === 'Enter' && target.matches(THOUGHT);
    if (key === ' ') writing ??= escaped;
    const isFinished = target === writing?.field && /^(Enter|Escape)$/.test(key) && !goesOn;
    escaped = isFinished && key === 'Escape' && target.matches(NEW_TEXT) ? writing : null;
    // Whoever presses Tab once may only have meant to indent the line, and twice, looks for a control.
    if (isFinished || isForgotten(pause) || (key === 'Tab' && !isInField)) writing = null;
    if (isInField) return;

    // No thought begins with a space, and after a pause it presses what has the focus.
    const isPress = key === ' ' && (pause > PAUSE_MS || !writing?.text);
    const isMeant = (isText || isEdit) && !isPress && !isOver(document.activeElement);
    const caret = writing && isMeant && (findPlace(writing) ?? goBack(writing));
    // Whoever has closed a form by its button has finished.
    const isClosed = writing?.waysBack && !writing.rows.length && !writing.field.isConnected;
    const isLost = writing && isMeant && !isEdit && !isClosed;
    if (!caret && !isLost && !isBetweenWords) return;
    // The browser writes a letter into the field, but for all others it would be a shortcut.
    event.stopImmediatePropagation();
    if (caret) putCaret(caret);
    else event.preventDefault();
  });
}

const isForgotten = (pause: number) => pause > PAUSE_MS && !(writing?.text && isOpen(writing));

/** Not the minutes of a timer. But an empty field for a new text is still meant after a look at something else. */
const isHalfWritten = ({ text, field }: Caret) =>
  field.matches('.composer-field') || /\p{L}/u.test(text);

function readKey({ key, ctrlKey, metaKey }: KeyboardEvent) {
  const isCommand = ctrlKey || metaKey;
  return {
    isText: !isCommand && /^(.|Backspace)$/u.test(key),
    /** A paste, or a whole word that is deleted. */
    isEdit: isCommand && /^(v|Backspace)$/i.test(key),
  };
}

/** The field for a new text may be replaced by another one, for example when its tools have loaded. */
const isOpen = (writing: Writing) =>
  isUsable(writing.field) || (!writing.rows.length && findPlace(writing) !== undefined);

function findPlace(writing: Writing): Caret | undefined {
  const { module, rows } = writing;
  // A module's large view disappears when it is closed, and a module when another layout is chosen.
  const isGone = !module.isConnected;
  const isCovered = module.closest('[inert]') !== null;
  const shown = isCovered ? [...document.querySelectorAll(MODULE)].find(isUsable) : module;
  const view = isGone ? document.body : shown;
  if (!view) return;
  const field = findField(view, writing);
  if (field && isUsable(field)) return { ...writing, field };
  if (rows.length || isCovered || isGone) return findComposer(view);
}

/** The control itself, if it shows and hides a part of the module, or what was chosen in its place before. */
function listWaysBack(control: Element): Element[] {
  if (!control.matches('[aria-pressed]:not([data-record-id] *)')) return [];
  const chosen = control.parentElement?.querySelectorAll('[aria-pressed=true]') ?? [];
  return [...new Set([control, ...chosen])];
}

function goBack(writing: Writing): Caret | undefined {
  const { module, waysBack = [] } = writing;
  const isInPreview = module.closest(LAYER) !== null;
  // A preview may lie over an archive, and is closed first.
  const view = isInPreview ? document : module;
  const others = [...view.querySelectorAll('[data-way-back]')].reverse();
  for (const control of [...waysBack, ...others]) {
    press(control);
    returnFocus();
    const place = findPlace(writing);
    if (place) return place;
  }
  if (!isInPreview) return;
  // What has opened the preview may be gone, and the other modules take a moment.
  settlePage();
  return findComposer(document.body);
}
