import {
  type ChangeEventHandler,
  type ClipboardEvent,
  type ClipboardEventHandler,
  type FunctionComponent,
  type HTMLAttributes,
  type KeyboardEvent,
  type Ref,
  useCallback,
  useContext,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
} from 'react';
import { useTranslation } from 'react-i18next';
import { getBoardItemTitle } from '../../records/card/boardItemTitle';
import { getTaskReferenceTitle } from '../../records/reference/getTaskReferenceTitle';
import { parseReferenceUrl, type ReferenceTarget } from '../../records/reference/referenceLinks';
import type { ReferenceTask } from '../../records/reference/referenceTasks';
import { idEquals } from '../../utils/taskIdentity';
import { BoardItemsContext } from '../BoardItemsContext';
import { ReferenceTasksContext } from '../taskContexts';
import {
  createReferenceEditor,
  type ReferenceEditor,
  type ReferenceTextField,
  type TextFieldElement,
} from './createReferenceEditor';
import { getMarkdownShortcutEdit } from './getMarkdownShortcutEdit';
import { type GetTitle, linkOwnAddress, toPlainText } from './linkOwnAddress';
import { findToken, getTokenOffsets } from './referenceContent';

type ReferenceTextEditorProps = Omit<
  HTMLAttributes<TextFieldElement>,
  'children' | 'onChange' | 'onInput'
> & {
  ref?: Ref<ReferenceTextField>;
  value?: string;
  /** Called after each change. `event.target.value` is the new text. */
  onChange?: ChangeEventHandler<TextFieldElement>;
  onInput?: ChangeEventHandler<TextFieldElement>;
  placeholder?: string;
  disabled?: boolean;
  readOnly?: boolean;
  /** These two do nothing. They are accepted so that the editor can replace a text area or an input. */
  rows?: number;
  type?: string;
  /** Opens the card or task of a pressed token. Without this function a press selects the token. */
  onReferenceOpen?: (target: ReferenceTarget) => void;
  markdownShortcuts?: boolean;
  /** The name of the text's undo history, for a field that shows several texts in turn. */
  historyScope?: string;
  /** Used instead of the tasks from `ReferenceTasksContext`. */
  referenceTasks?: readonly ReferenceTask[];
};

// The element has the properties of a text area, so its events are typed like those of one.
const Field = 'div' as unknown as FunctionComponent<
  Omit<ReferenceTextEditorProps, 'ref'> & { ref: Ref<HTMLElement> }
>;

/**
 * A text area for Markdown. Each link to a card or task is shown as a token with its title, which
 * behaves like a single character.
 */
export function ReferenceTextEditor({
  ref,
  value = '',
  onChange,
  onInput,
  onPaste,
  onCopy,
  onCut,
  onKeyDown,
  onClick,
  onBlur,
  placeholder,
  autoFocus = false,
  rows: _rows,
  type: _type,
  disabled = false,
  readOnly = false,
  onReferenceOpen,
  markdownShortcuts = false,
  historyScope,
  referenceTasks,
  className = '',
  ...props
}: ReferenceTextEditorProps) {
  const { i18n } = useTranslation();
  const items = useContext(BoardItemsContext);
  const providedTasks = useContext(ReferenceTasksContext);
  const tasks = referenceTasks ?? providedTasks;
  const element = useRef<HTMLElement>(null);
  const editor = useRef<ReferenceEditor>(null);
  const isEditable = !disabled && !readOnly;
  const canOpen = Boolean(onReferenceOpen);

  useLayoutEffect(() => {
    if (element.current) editor.current ??= createReferenceEditor(element.current);
  }, []);
  useImperativeHandle(ref, () => element.current as ReferenceTextField, []);

  const getTitle: GetTitle = useCallback(
    ({ kind, sourceId }, fallback) => {
      if (kind === 'task') return getTaskReferenceTitle(tasks, sourceId, fallback, i18n.language);
      const item = items.find(({ id }) => idEquals(id, sourceId));
      return { title: getBoardItemTitle(item, fallback) };
    },
    [items, tasks, i18n.language],
  );
  useLayoutEffect(() => {
    editor.current?.follow({ value, scope: historyScope, getTitle, canOpen });
  }, [value, historyScope, getTitle, canOpen]);

  useEffect(() => {
    const free = () => editor.current?.freeCaret();
    document.addEventListener('selectionchange', free);
    return () => document.removeEventListener('selectionchange', free);
  }, []);

  useLayoutEffect(() => {
    if (autoFocus) element.current?.focus();
  }, [autoFocus]);

  return (
    <Field
      tabIndex={readOnly ? 0 : undefined}
      {...props}
      ref={element}
      role="textbox"
      aria-label={props['aria-label'] ?? (props['aria-labelledby'] ? undefined : placeholder)}
      aria-multiline
      aria-disabled={disabled || undefined}
      aria-readonly={readOnly || undefined}
      contentEditable={isEditable}
      suppressContentEditableWarning
      data-placeholder={placeholder}
      placeholder={placeholder}
      className={`${className} reference-input`}
      onInput={(event) => {
        onChange?.(event);
        onInput?.(event);
      }}
      onPaste={paste}
      onCopy={(event) => copy(event, onCopy)}
      onCut={(event) => {
        if (copy(event, onCut) && isEditable) editor.current?.insert('');
      }}
      onClick={(event) => {
        const { currentTarget: field, target } = event;
        const token = findToken(target);
        if (token) {
          event.preventDefault();
          if (!open(token)) field.setSelectionRange(...getTokenOffsets(field, token));
        }
        onClick?.(event);
      }}
      // A press of the middle button would open the link in a new tab.
      onAuxClick={(event) => {
        if (findToken(event.target)) event.preventDefault();
      }}
      onKeyDown={press}
      // The focus may move to a token, which is part of the field.
      onBlur={(event) => {
        if (!event.currentTarget.contains(event.relatedTarget)) onBlur?.(event);
      }}
    />
  );

  function open(token: HTMLElement): boolean {
    const target = parseReferenceUrl(token.getAttribute('href'));
    if (!onReferenceOpen || !target) return false;
    onReferenceOpen(target);
    return true;
  }

  function paste(event: ClipboardEvent<TextFieldElement>) {
    if (event.defaultPrevented || !isEditable) return;
    const text = toPlainText(event.clipboardData);
    const link = linkOwnAddress(text, getTitle);
    if (!link) onPaste?.(event);
    // Office programs copy a picture beside the text. A picture without text is left to the caller.
    const hasText = event.clipboardData.files.length ? text.trim() : text;
    if (event.defaultPrevented || !hasText) return;
    event.preventDefault();
    editor.current?.insert(link ?? text);
  }

  function press(event: KeyboardEvent<TextFieldElement>) {
    // The key may arrive before the browser has reported where the caret went.
    editor.current?.freeCaret();
    const { key, nativeEvent } = event;
    const token = findToken(event.target);
    if (key === 'Enter' && token && open(token)) {
      event.preventDefault();
      return;
    }
    // Other keys continue the text behind the token that has the focus.
    if (token && !/^(Tab|Enter|Escape)$/.test(key)) {
      const [, end] = getTokenOffsets(event.currentTarget, token);
      event.currentTarget.focus({ preventScroll: true });
      event.currentTarget.setSelectionRange(end, end);
    }
    const composition = editor.current?.tellComposition(nativeEvent);
    if (composition && /^(Enter|Escape)$/.test(key)) {
      event.stopPropagation();
      if (composition === 'settling') event.preventDefault();
      return;
    }
    const isMod = event.metaKey || event.ctrlKey;
    const canEdit = isEditable && !composition;
    if (canEdit && isMod && !event.altKey && /^[zy]$/i.test(key)) {
      event.preventDefault();
      event.stopPropagation();
      if (event.shiftKey || /y/i.test(key)) editor.current?.redo();
      else editor.current?.undo();
      return;
    }
    onKeyDown?.(event);
    if (event.defaultPrevented || !canEdit) return;

    const { selectionStart: start, selectionEnd: end, value } = event.currentTarget;
    const edit = markdownShortcuts && getMarkdownShortcutEdit(value, start, end, nativeEvent);
    if (edit) {
      event.preventDefault();
      editor.current?.insert(edit.text, [edit.start, edit.end]);
      if (edit.selection) event.currentTarget.setSelectionRange(...edit.selection);
    } else if (/^Arrow(Left|Right)$/.test(key) && !event.metaKey) {
      const hasPassed = editor.current?.passToken(key === 'ArrowRight', event.shiftKey);
      if (hasPassed) event.preventDefault();
    } else if (key === 'Enter') {
      event.preventDefault();
      if (!isMod) editor.current?.insert('\n');
    }
  }
}

/** Copies the selected text. Returns whether it is on the clipboard. */
function copy(
  event: ClipboardEvent<TextFieldElement>,
  onCopy?: ClipboardEventHandler<TextFieldElement>,
) {
  onCopy?.(event);
  const { selectionStart, selectionEnd, value } = event.currentTarget;
  if (event.defaultPrevented || selectionStart === selectionEnd) return false;
  event.preventDefault();
  event.clipboardData.setData('text/plain', value.slice(selectionStart, selectionEnd));
  return true;
}
