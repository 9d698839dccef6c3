import type { TaskId } from '../../records/task/task';
import { type EditHistory, recordEdit, redoEdit, startHistory, undoEdit } from './editHistory';
import {
  type GetLabel,
  getSelectionOffsets,
  isTidy,
  isToken,
  readPiece,
  readText,
  refreshTokens,
  renderReferenceTokens,
  selectOffsets,
} from './referenceContent';

/** What the editor's element has in common with a text area. */
export type TextField = HTMLElement &
  Pick<HTMLTextAreaElement, 'value' | 'selectionStart' | 'selectionEnd' | 'setSelectionRange'>;

/** Positions count characters of the text, in which each token stands for its whole link. */
export type ReferenceTextField = TextField & {
  /** Tells nobody of the change, as in a text area. */
  setRangeText: (text: string, start: number, end: number) => void;
  /** Changes the text as if the user had typed. */
  insertText: (text: string, start: number, end?: number) => void;
  /** Takes out all tokens that lead there, and answers whether there were any. */
  removeReference: (id: TaskId) => boolean;
  undo: () => void;
};

type Shown = { value: string; scope?: string; getLabel: GetLabel; canOpen: boolean };

export type ReferenceEditor = ReturnType<typeof createReferenceEditor>;

/** Turns the element into a text field that keeps its own history. */
export function createReferenceEditor(element: HTMLElement) {
  const histories = new Map<string | undefined, EditHistory>();
  let history = startHistory('');
  let shown: Shown = { value: '', getLabel: ({ label }) => label, canOpen: false };
  let isComposing = false;
  let composedAt = Number.NEGATIVE_INFINITY;

  const field = Object.defineProperties(element, {
    value: { get: () => readText(element), set: render },
    selectionStart: {
      get: () => getSelectionOffsets(element)[0],
      set: (start: number) => select(start, Math.max(start, field.selectionEnd)),
    },
    selectionEnd: {
      get: () => getSelectionOffsets(element)[1],
      set: (end: number) => select(Math.min(end, field.selectionStart), end),
    },
  }) as ReferenceTextField;
  Object.assign(field, {
    setSelectionRange: select,
    setRangeText,
    insertText: (text: string, start: number, end = start) => {
      select(start, end);
      insert(text);
    },
    removeReference,
    undo,
  });

  field.addEventListener('beforeinput', guardInput);
  field.addEventListener('input', () => {
    if (isComposing) return;
    settle();
    record();
  });
  field.addEventListener('change', announce);
  field.addEventListener('compositionstart', () => {
    record();
    isComposing = true;
  });
  field.addEventListener('compositionend', (event) => {
    isComposing = false;
    composedAt = event.timeStamp;
    settle();
    record();
    // Some browsers tell of the last characters only after this event.
    setTimeout(() => follow(shown));
  });

  return { follow, insert, undo, redo, selectToken, deleteToken, isComposing: tellComposition };

  /** Shows what the caller holds, which is mostly what the field has told it. */
  function follow(next: Shown) {
    const former = shown;
    shown = next;
    if (isComposing) return;
    const { value, scope } = next;
    const hasFocus = document.activeElement === field;
    if (scope !== former.scope) {
      histories.set(former.scope, history);
      const kept = histories.get(scope);
      history = kept?.current.value === value ? kept : startHistory(value);
      render(value);
      if (hasFocus) select(...history.current.offsets);
    } else if (field.value !== value) {
      const [start, end] = getSelectionOffsets(field);
      render(value);
      if (hasFocus) {
        select(Math.min(start, value.length), Math.min(end, value.length));
        record();
      } else history = startHistory(value);
    }
    refreshTokens(field, next.getLabel, next.canOpen);
  }

  function insert(text: string, [start, end] = getSelectionOffsets(field)) {
    record();
    setRangeText(text, start, end);
    announce();
  }

  function setRangeText(text: string, start: number, end: number) {
    const { value } = field;
    render(value.slice(0, start) + text + value.slice(end));
    select(start + text.length);
  }

  function undo() {
    show(undoEdit(history));
  }

  function redo() {
    show(redoEdit(history));
  }

  function show(next: EditHistory | null) {
    if (!next) return;
    history = next;
    const { value, offsets } = history.current;
    render(value);
    select(...offsets);
    announce();
  }

  function removeReference(id: TaskId): boolean {
    if (isComposing || !field.isContentEditable) return false;
    const tokens = field.querySelectorAll<HTMLElement>(
      `[data-reference-id="${CSS.escape(String(id))}"]`,
    );
    const sources = new Set(Array.from(tokens, readPiece));
    if (!sources.size) return false;
    record();
    let { value } = field;
    const first = Math.min(...Array.from(sources, (source) => value.indexOf(source)));
    for (const source of sources) value = value.replaceAll(source, '');
    render(value);
    field.focus({ preventScroll: true });
    select(Math.min(first, value.length));
    announce();
    return true;
  }

  function guardInput(event: InputEvent) {
    const { inputType } = event;
    if (/^format|^insertFromPaste/.test(inputType)) event.preventDefault();
    else if (/^history/.test(inputType)) {
      event.preventDefault();
      inputType === 'historyUndo' ? undo() : redo();
    } else if (/^insert(Paragraph|LineBreak)$/.test(inputType) && !isComposing) {
      event.preventDefault();
      insert('\n');
    } else if (!isComposing) record();
  }

  /** Browsers leave line breaks, boxes and styles behind, which nobody typed. */
  function settle() {
    const { value } = field;
    if (value ? isTidy(field) : !field.firstChild) return;
    const offsets = getSelectionOffsets(field);
    render(value);
    if (document.activeElement === field) select(...offsets);
  }

  function render(value: string) {
    field.replaceChildren(...renderReferenceTokens(value, shown.getLabel));
  }

  function record() {
    history = recordEdit(history, {
      value: field.value,
      offsets: getSelectionOffsets(field),
    });
  }

  function select(start: number, end = start) {
    selectOffsets(field, start, end);
  }

  function announce() {
    field.dispatchEvent(new InputEvent('input', { bubbles: true }));
  }

  function selectToken(token: HTMLElement) {
    getSelection()?.selectAllChildren(token);
    const end = getSelectionOffsets(field)[1];
    select(end - readPiece(token).length, end);
  }

  /** Takes the whole token that is selected, or that the caret touches on this side. */
  function deleteToken(isForward: boolean): boolean {
    const [start, end] = getSelectionOffsets(field);
    let offset = 0;
    for (const node of field.childNodes) {
      const from = offset;
      offset += readPiece(node).length;
      const isHit =
        start === end ? start === (isForward ? from : offset) : start === from && end === offset;
      if (!isToken(node) || !isHit) continue;
      insert('', [from, offset]);
      return true;
    }
    return false;
  }

  /** Enter and Escape end a composition, and some browsers tell of them only after it. */
  function tellComposition(event: KeyboardEvent): 'running' | 'settling' | false {
    if (isComposing) return 'running';
    const isLate = event.timeStamp - composedAt < SETTLE_MS;
    return (event.isComposing || event.keyCode === 229 || isLate) && 'settling';
  }
}

const SETTLE_MS = 32;
