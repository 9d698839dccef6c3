import { flushSync } from 'react-dom';
import { parseOr, readText, writeText } from '../storage/storedText';
import { dateOnlyFromDate } from '../utils/dateUtils';
import {
  type Caret,
  findComposer,
  findField,
  isComposing,
  isUsable,
  press,
  putCaret,
  readCaret,
} from './caret';
import { isTextEntryTarget } from './isTextEntryTarget';
import { findWriting } from './keepWriting';
import { getAside } from './stayInField';
import { listen } from './windowEvents';

const CARET_KEY = 'nefo-caret';
const MODULE = 'data-dashboard-card';
const LOADING = '[data-loading], .launch-screen';

const LOOK_MS = 200;
/** Until then, a module that is slow to load is there. */
const LOOKS = 50;
/** Once all modules are there, a text that is still missing in them is gone. */
const LAST_LOOKS = 5;

/**
 * Whoever reloads the page in mid-sentence goes on there. The half-written texts themselves are kept as drafts, and what is
 * typed before the caret is back by `keepFirstWords`.
 */
export function returnToField() {
  const firstWords = findFirstWords();
  let noted = readNote();
  let timer: number | undefined;
  let looks = 0;
  /** How many looks there were since all was there, and how many elements the page had at the latest one. */
  let [lastLooks, size] = [0, 0];

  listen('beforeunload', noteCaret);
  // By then, another listener has taken the focus away. But phones tell only this.
  listen('pagehide', () => readNote() ?? noteCaret());
  listen('pageshow', () => {
    noted = readNote();
    looks = 0;
    if (noted) timer = window.setInterval(look, LOOK_MS);
  });
  firstWords?.addEventListener('compositionend', () => setTimeout(look));
  let isPressed = false;
  listen('pointerdown', ({ target }) => {
    isPressed = true;
    if (isTextEntryTarget(target) || !firstWords?.value) forget();
  });
  listen('focusin', ({ target }) => {
    const field = readCaret(target as Element)?.field;
    // A press beside a field may mean it, too. What was typed before the press comes first there.
    if (isPressed && field && field !== firstWords) forget();
    if (!field || field === firstWords) return;
    if (noted ? noted.label !== nameOf(field) : !firstWords?.isConnected) return;
    // By then, the module has also placed the caret.
    queueMicrotask(() => {
      const { length } = field.value;
      // An emptied text is back as it was before.
      if (noted)
        putCaret({ field, ...(noted.text ? noted : { text: '', start: length, end: length }) });
      // The rows above get their true heights only in sight.
      for (const pause of [0, 100])
        setTimeout(() => field.scrollIntoView({ block: 'nearest' }), pause);
      forget();
      handOn();
    });
  });

  function look() {
    // No word that an input method composes is cut in two.
    if (!noted || isComposing()) return;
    looks += 1;
    const focused = document.activeElement as HTMLElement | null;
    const isElsewhere = focused !== firstWords && readCaret(focused)?.text;
    const { module, label, mention, rows, section, text, path } = noted;
    const view = document.querySelector(module) ?? document.body;
    // Whoever has gone to another page is not back in a step that was not begun.
    const isOver = rows.length > 0 && !text && path !== location.pathname;
    if (isElsewhere || looks > LOOKS || (isOver && findComposer(document.body))) {
      forget();
      return isElsewhere ? handOn() : beginText(view);
    }
    // The rows of a closed section are not on the page.
    const closed = view.querySelectorAll('details')[section];
    if (closed) closed.open = true;
    const name = CSS.escape(label);
    const place = view.querySelector(rows[0] ?? `[aria-label="${name}"]`);
    if (place && isUsable(place)) {
      // Takes the place of the field that was on the page before.
      const former = Object.assign(document.createElement('textarea'), { ariaLabel: label });
      former.dataset.boardMention = mention;
      // An editor takes no focus from another field.
      focused?.blur();
      const field = findField(view, { ...noted, field: former });
      (field ?? firstWords)?.focus();
      if (field) return;
    }
    // A field for a name is on the page only while it is being written.
    press(view.querySelector(`[data-opens="${name}"]:not([data-record-id] *)`));
    // A long list is drawn step by step, and the editor of a task loads when the first one is opened.
    const { length } = document.getElementsByTagName('*');
    lastLooks = length === size && !document.querySelector(LOADING) ? lastLooks + 1 : 0;
    size = length;
    if (lastLooks < (rows.length || path === location.pathname ? LAST_LOOKS : 1)) return;
    looks = LOOKS;
    // What was just pressed may have the focus, and then this is over.
    queueMicrotask(look);
  }

  /** For the words whose own field is gone. */
  function beginText(view: Element) {
    const composer = findComposer(view) ?? findComposer(document.body);
    // Whoever has gone on by keyboard stays there.
    if (composer && (firstWords?.value || document.activeElement?.matches('body, #first-words'))) {
      // Another half-written text may wait there.
      if (firstWords?.value && /\S$/.test(composer.text)) firstWords.value = ` ${firstWords.value}`;
      return putCaret(composer);
    }
    if (!firstWords?.value) return handOn();
    // The page of a card has only a button for a new thought, whose editor takes the focus from no other field.
    firstWords.blur();
    press(document.querySelector('.board-detail-content [data-opens=thoughtDraft]'));
    if (isTextEntryTarget(document.activeElement)) return;
    // The next field that has the caret takes the words.
    firstWords.style.cssText = '';
    firstWords.focus();
  }

  function forget() {
    clearInterval(timer);
    if (noted) writeText(CARET_KEY, null, 'session');
    noted = null;
  }

  function handOn() {
    if (!firstWords?.isConnected) return;
    firstWords.remove();
    firstWords.value = insertWords(firstWords.value);
    if (!firstWords.value) return;
    document.documentElement.append(firstWords);
    if (isTextEntryTarget(document.activeElement)) {
      // While a press goes on, its field has the focus, but not the caret yet. On a busy page, the next keys come
      // before any timer.
      window.addEventListener('mouseup', handOn, { capture: true, once: true });
      setTimeout(handOn, 10);
      // Or Enter has closed the field.
    } else beginText(document.body);
  }
}

/**
 * Types the words into the field that has the focus, all at once, so that no key comes between them. Answers those that
 * no field has taken.
 */
function insertWords(words: string): string {
  const [line = '', ...others] = words.split('\n');
  // The field has to know the words before Enter sends them, and to be empty before the next ones.
  if (line && !flushSync(() => document.execCommand('insertText', false, line))) return words;
  if (!others.length) return '';
  const enter = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true });
  const field = document.activeElement as HTMLInputElement | null;
  flushSync(() => {
    if (!field?.dispatchEvent(enter)) return;
    // The browser does this only for a real key.
    if (field.matches('input')) field.form?.requestSubmit();
    else document.execCommand('insertText', false, '\n');
  });
  return insertWords(others.join('\n'));
}

/** Tells a field from others. What opens it has the same name as its `data-opens`. */
const nameOf = ({ dataset, ariaLabel }: HTMLElement) => dataset.opener ?? ariaLabel ?? '';

const findFirstWords = () => document.querySelector<HTMLTextAreaElement>('#first-words');

type NotedCaret = ReturnType<typeof describe>;

/** The day in the calendar under which the user was writing, until the caret is back there. */
export const findReturnDay = () => readNote()?.day ?? null;

/** How many rows of a long list to show at first: also the one in which the user was writing before the reload. */
export function countFirstRows(records: readonly { id: unknown }[], least: number): number {
  const rows = readNote()?.rows.join() ?? '';
  const isWritten = ({ id }: { id: unknown }) => rows.includes(`"${CSS.escape(String(id))}"`);
  return Math.max(least, records.findIndex(isWritten) + 1);
}

const readNote = () => parseOr<NotedCaret | null>(readText(CARET_KEY, 'session'), null);

function noteCaret() {
  // Neither is a password stored, nor does the rest of it become a thought.
  if (document.activeElement?.matches('[type=password]')) return;
  const focused = readCaret(document.activeElement);
  // A menu may have led to the other page.
  const caret = focused?.text ? focused : (getAside()?.caret ?? focused ?? findWriting());
  if (!caret || caret.field.matches('#first-words, [type=password]')) return;
  try {
    writeText(CARET_KEY, JSON.stringify(describe(caret)), 'session');
  } catch {
    // Without room for it, the caret isn't back.
  }
}

function describe({ field, text, start, end, rows, module: view }: Caret & { module?: Element }) {
  // The editor may have closed since.
  const place = view?.querySelector(rows[0] ?? '*') ?? field;
  const module = place.closest(`[${MODULE}]`);
  const sections = [...(module ?? document).querySelectorAll('details')];
  const day = place.closest<HTMLElement>('[data-calendar-sidebar]')?.dataset.calendarSidebar;
  return {
    text,
    start,
    end,
    rows,
    path: location.pathname,
    module: `[${MODULE}="${module?.getAttribute(MODULE)}"]`,
    section: sections.findIndex((section) => section.contains(place)),
    // Today is chosen by itself, and may be over by then.
    day: rows.length || day !== dateOnlyFromDate(new Date()) ? day : undefined,
    label: nameOf(field),
    mention: field.dataset.boardMention ?? '',
  };
}
