import { getCaretRect } from '../../hooks/getCaretRect';
import { findReferenceLinks, type ReferenceLink } from '../../records/reference/referenceText';
import type { TaskId } from '../../records/task/task';
import { IME_SETTLE_MS } from '../../utils/installImeGuard';
import { idEquals } from '../../utils/taskIdentity';
import {
  type EditHistory,
  followEdit,
  type Offsets,
  recordEdit,
  redoEdit,
  startHistory,
  undoEdit,
} from './editHistory';
import { followCaret } from './followCaret';
import { type GetTitle, linkOwnAddress, toPlainText } from './linkOwnAddress';
import {
  findToken,
  getOffset,
  getSelectedOffsets,
  getSelectionOffsets,
  getTokenOffsets,
  readContent,
  refreshTokens,
  renderReferenceTokens,
  selectOffsets,
} from './referenceContent';

/** The properties that the editor's element shares with a text area. */
export type TextFieldElement = HTMLElement &
  Pick<HTMLTextAreaElement, 'value' | 'selectionStart' | 'selectionEnd' | 'setSelectionRange'> & {
    /** Changes the text without an event. A text area puts the caret behind the change only with `end`. */
    setRangeText: (text: string, start: number, end: number, caret?: 'end') => void;
  };

/** Positions count the characters of the Markdown text, in which each token is a whole link. */
export type ReferenceTextField = TextFieldElement & {
  /** Changes the text as if the user had typed. */
  insertText: (text: string, start: number, end?: number) => void;
  /** Removes all tokens that lead to this task or card. Returns whether there were any. */
  removeReference: (id: TaskId) => boolean;
  undo: () => void;
};

export type ReferenceEditor = ReturnType<typeof createReferenceEditor>;

type Shown = { value: string; scope?: string; getTitle: GetTitle; canOpen?: boolean };

/** Turns an element into a text field that shows references as tokens and keeps its own undo history. */
export function createReferenceEditor(element: HTMLElement) {
  const histories = new Map<string | undefined, EditHistory>();
  let history = startHistory('');
  let shown: Shown = { value: '', getTitle: (_target, title) => ({ title }) };
  /** Whether a script, a press or a drop is moving the caret. The focus must not put it back then. */
  let isPlacing = false;
  let isComposing = false;
  /** Whether the user has changed the text since it was opened. */
  let isTyped = false;
  let composedAt = Number.NEGATIVE_INFINITY;
  let postponed: Shown | null = null;
  /** What is dragged from this field. `isMove` is set by a drop in this field. */
  let drag: { from: Offsets; isMove?: boolean } | null = null;

  const field = Object.defineProperties(element, {
    value: { get: () => readContent(element), set: render },
    isComposing: { get: () => isComposing },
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
    setSelectionRange: (start: number, end: number) => {
      select(start, end);
      // What a script writes there comes without `beforeinput`.
      record();
    },
    setRangeText,
    insertText: (text: string, start: number, end = start) => {
      select(start, end);
      insert(text);
    },
    removeReference,
    undo,
  });

  field.addEventListener('beforeinput', guardInput);
  field.addEventListener('input', (event) => {
    isTyped = true;
    if (!isComposing) settle((event as InputEvent).inputType);
  });
  field.addEventListener('change', announce);
  field.addEventListener('compositionstart', () => {
    record();
    // Some browsers would write beside a selected token instead of replacing it.
    const [start, end] = getSelectionOffsets(field);
    if (findReferenceLinks(field.value.slice(start, end)).length) setRangeText('', start, end);
    isComposing = true;
  });
  field.addEventListener('compositionend', (event) => {
    isComposing = false;
    composedAt = event.timeStamp;
    settle();
    // Some browsers report the last characters only after this event.
    setTimeout(() => postponed && follow(postponed));
  });
  field.addEventListener('blur', () => {
    if (!isComposing) record();
  });
  field.addEventListener('focus', () => {
    // Browsers put the caret at the start of the text. A text area remembers where it was.
    if (!isPlacing && !field.selectionEnd) select(...history.current.offsets);
  });
  field.addEventListener('dragstart', startDrag);
  field.addEventListener('drop', ({ ctrlKey, altKey }) => {
    if (drag) drag.isMove = !ctrlKey && !altKey;
  });
  for (const type of ['mousedown', 'drop']) {
    field.addEventListener(type, () => {
      isPlacing = true;
      setTimeout(() => {
        isPlacing = false;
      });
    });
  }
  field.addEventListener('dragend', () => {
    drag = null;
  });

  return { follow, insert, undo, redo, passToken, freeCaret, tellComposition };

  /** Shows the caller's text, which is usually the one that the field has just reported. */
  function follow(next: Shown) {
    // While a word is being composed, the text isn't replaced, since that would break the composition.
    // It is only emptied, once the caller has sent it.
    const isSent = !next.value && field.value && (postponed ?? shown).value;
    postponed = isComposing && !isSent ? next : null;
    if (postponed) return;
    const former = shown;
    shown = next;
    const { value, scope } = next;
    if (scope !== former.scope) {
      histories.set(former.scope, history);
      isTyped = false;
      const kept = histories.get(scope);
      history = kept?.current.value === value ? kept : startHistory(value);
      render(value);
      if (hasFocus()) select(...history.current.offsets);
    } else if (field.value !== value) {
      const before = field.value;
      const [start, end] = getSelectionOffsets(field);
      render(value);
      if (hasFocus()) {
        const follow = (offset: number) => followCaret(before, value, offset, isTyped);
        select(follow(start), follow(end));
      }
      // A text that was sent stands elsewhere now. Brought back here, it would be there twice.
      history = hasFocus() && value ? followEdit(history, readEdit()) : startHistory(value);
    }
    const hasNewLook = next.getTitle !== former.getTitle || next.canOpen !== former.canOpen;
    if (hasNewLook) refreshTokens(field, getLook);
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
    step(undoEdit(history));
  }

  function redo() {
    step(redoEdit(history));
  }

  function step(next: EditHistory | null) {
    if (!next || isComposing) return;
    history = next;
    const { value, offsets } = history.current;
    render(value);
    select(...offsets);
    announce();
  }

  function removeReference(id: TaskId): boolean {
    if (isComposing || !field.isContentEditable) return false;
    const links = findReferenceLinks(field.value).filter(({ sourceId }) => idEquals(sourceId, id));
    const [first] = links;
    if (!first) return false;
    record();
    render(links.reduce((text, { source }) => text.replace(source, ''), field.value));
    field.focus({ preventScroll: true });
    select(first.index);
    announce();
    return true;
  }

  /** Moves the caret over the token beside it, where some browsers stop. */
  function passToken(isForward: boolean, isSelecting: boolean): boolean {
    const selection = getSelection();
    if (!selection?.focusNode || !(selection.isCollapsed || isSelecting)) return false;
    const [anchor, focus] = getSelectedOffsets(field, selection);
    const token = findTokenBeside(focus, isForward);
    if (!token) return false;
    const place = token[isForward ? 1 : 0];
    select(isSelecting ? anchor : place, place);
    return true;
  }

  function findTokenBeside(offset: number, isForward: boolean): Offsets | undefined {
    return findReferenceLinks(field.value)
      .map(({ index, source }) => [index, index + source.length] as const)
      .find(([start, end]) => offset === (isForward ? start : end));
  }

  /**
   * Moves the caret out of a token or back into the field. Some browsers put it there, and typed text
   * would be lost.
   */
  function freeCaret() {
    const selection = getSelection();
    if (isComposing || document.activeElement !== field || !selection?.focusNode) return;
    const { anchorNode, focusNode, isCollapsed } = selection;
    const isOutside = isCollapsed && !field.contains(focusNode);
    const isInToken = (node: Node | null) => field.contains(node) && findToken(node);
    if (isOutside || isInToken(anchorNode) || isInToken(focusNode)) {
      select(...getSelectedOffsets(field, selection));
    }
  }

  /** Handles the edits for which browsers would insert more than plain text. */
  function guardInput(event: InputEvent) {
    const { inputType, data } = event;
    if (/^format|^history|^insertFromPaste/.test(inputType)) event.preventDefault();
    if (isComposing) return;
    const [start, end] = getSelectionOffsets(field);
    const edits: Record<string, (() => void) | undefined> = {
      insertParagraph: () => insert('\n'),
      insertLineBreak: () => insert('\n'),
      // Browsers would insert elements for text of several lines, for example from dictation. And when
      // a selected text is replaced, some write into the line before, or leave a line break.
      insertText: data && (start < end || data.includes('\n')) ? () => insert(data) : undefined,
      insertFromDrop: () => drop(event),
      // Text that is dragged within the field is removed by the drop, so that the move is one undo
      // step. Dragged elsewhere, it stays here, too: an undo there would leave it in neither place.
      deleteByDrag: () => {},
      historyUndo: undo,
      historyRedo: redo,
    };
    const deletion = getDeletion(event);
    const edit = deletion ? () => insert('', deletion) : edits[inputType];
    if (edit) {
      event.preventDefault();
      edit();
    } else record();
  }

  /**
   * The range to delete, where browsers would delete too much or nothing: beside tokens and line
   * breaks.
   */
  function getDeletion({ inputType }: InputEvent): Offsets | undefined {
    if (!/^delete(Content|Word|.*Line)/.test(inputType)) return;
    const [start, end] = getSelectionOffsets(field);
    if (start < end) return [start, end];
    const isForward = inputType.endsWith('Forward');
    const token = inputType.includes('Line') ? undefined : findTokenBeside(start, isForward);
    const isLineStart = !isForward && field.value[start - 1] === '\n';
    return token ?? (isLineStart ? [start - 1, start] : undefined);
  }

  function startDrag({ target, dataTransfer }: DragEvent) {
    const selected = getSelectionOffsets(field);
    const token = findToken(target);
    const [start, end] = token ? getTokenOffsets(field, token) : selected;
    // A token can be dragged without being selected.
    const from = selected[0] <= start && end <= selected[1] ? selected : ([start, end] as const);
    dataTransfer?.clearData();
    dataTransfer?.setData('text/plain', field.value.slice(...from));
    drag = { from };
  }

  function drop(event: InputEvent) {
    const [place] = event.getTargetRanges();
    const text = toPlainText(event.dataTransfer);
    if (!place || !text) return;
    const at = getOffset(field, place.startContainer, place.startOffset);
    const { value } = field;
    if (!drag?.isMove) {
      insert(linkOwnAddress(text, shown.getTitle) ?? text, [at, at]);
      return;
    }
    const [start, end] = drag.from;
    if (at <= start) {
      insert(text + value.slice(at, start), [at, end]);
      select(at, at + text.length);
    } else if (at >= end) {
      insert(value.slice(end, at) + text, [start, at]);
      select(at - text.length, at);
    }
  }

  /**
   * Cleans the field after the browser has changed it, since browsers leave line breaks, elements and
   * styles behind.
   */
  function settle(inputType = '') {
    const { value } = field;
    const isChanged = render(value);
    // After a deletion beside a token, browsers leave the caret in the token or in the line before.
    if (hasFocus() && (isChanged || findToken(getSelection()?.focusNode ?? null))) {
      const [start, end] = history.current.offsets;
      const isForward = inputType.endsWith('Forward');
      select(isForward ? start : value.length - history.current.value.length + end);
    }
    record();
  }

  function render(value: string) {
    // Not every browser reports the end of a composition whose text is replaced.
    isComposing = false;
    return renderReferenceTokens(field, value, getLook);
  }

  function getLook(link: ReferenceLink) {
    const { title, detail } = shown.getTitle(link, link.label);
    return {
      textContent: detail ? `${title} · ${detail}` : title,
      tabIndex: shown.canOpen ? 0 : -1,
    };
  }

  function record() {
    history = recordEdit(history, readEdit());
  }

  function readEdit() {
    return { value: field.value, offsets: getSelectionOffsets(field) };
  }

  function select(start: number, end = start) {
    isPlacing = true;
    selectOffsets(field, start, end);
    isPlacing = false;
  }

  function hasFocus(): boolean {
    return field.contains(document.activeElement);
  }

  function announce() {
    // Browsers scroll to typed text, but not to text that a script inserts.
    const caret = getCaretRect(field);
    const { top, bottom } = field.getBoundingClientRect();
    field.scrollTop += Math.max(0, caret.bottom - bottom) + Math.min(0, caret.top - top);
    field.dispatchEvent(new InputEvent('input', { bubbles: true }));
  }

  /**
   * Whether a key belongs to a composition. Some browsers report the Enter or Escape that ends it only
   * afterwards.
   */
  function tellComposition(event: KeyboardEvent): 'running' | 'settling' | false {
    if (isComposing) return 'running';
    const isLate = event.timeStamp - composedAt < IME_SETTLE_MS;
    return (event.isComposing || event.keyCode === 229 || isLate) && 'settling';
  }
}
