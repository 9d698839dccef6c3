import {
  type ComponentProps,
  type ElementType,
  type FocusEvent,
  type KeyboardEvent,
  type Ref,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
} from 'react';
import { useTranslation } from 'react-i18next';
import { useKeepCaretVisible } from '../../hooks/useKeepCaretVisible';
import { useTouchDevice } from '../../hooks/useTouchDevice';
import { ReferenceTextEditor } from '../../references/editor/ReferenceTextEditor';
import { textHeight } from '../../ui/textHeight';
import { isTextEntryTarget } from '../../writing/isTextEntryTarget';
import { endByKey } from './endByKey';
import { focusEditorAt } from './focusEditorAt';

type TaskTextEditorProps = Omit<ComponentProps<'textarea'>, 'value' | 'ref'> & {
  /** With `data-board-mention`, this is another element that can be used like a text area. */
  ref?: Ref<HTMLTextAreaElement>;
  value: string;
  /** Where the caret stands with `autoFocus`; without it, behind the text. */
  initialCaretOffset?: number | null;
  /** Called on Enter without Shift, and when the field loses the focus. */
  onSave?: (isBlur: boolean) => void;
  /** Called on Escape. Other listeners get the key as well. */
  onCancel?: (event: KeyboardEvent) => void;
  /** Names the field for the reference picker. References then show as tokens. */
  'data-board-mention'?: string;
};

/**
 * Edits the text of a task or a card in place, in a field as high as its content. While an input
 * method composes a word, a guard on the page keeps its keys and blurs away from this field.
 */
export function TaskTextEditor({
  ref,
  value,
  autoFocus = false,
  initialCaretOffset,
  onSave,
  onCancel,
  onKeyDown,
  onBlur,
  className = '',
  ...props
}: TaskTextEditorProps) {
  const { t } = useTranslation();
  const field = useRef<HTMLTextAreaElement>(null);
  const Field: ElementType = props['data-board-mention'] ? ReferenceTextEditor : 'textarea';
  useImperativeHandle(ref, () => field.current as HTMLTextAreaElement);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the height follows the text.
  useLayoutEffect(() => {
    const area = field.current;
    if (area instanceof HTMLTextAreaElement) area.style.height = `${textHeight(area)}px`;
  }, [value]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the field takes the focus only when it opens.
  useLayoutEffect(() => {
    // An editor may come back with its row while the user is already writing elsewhere, and must
    // not take the focus then.
    if (!autoFocus || !field.current || isTextEntryTarget(document.activeElement)) return;
    focusEditorAt(field.current, initialCaretOffset);
  }, []);

  // On touch screens, the on-screen keyboard could cover the caret.
  useKeepCaretVisible(field, useTouchDevice(), value);

  return (
    <Field
      rows={1}
      aria-label={t('calendar.editTaskTitle')}
      {...props}
      ref={field}
      value={value}
      className={`ph-no-capture block min-h-6 w-full min-w-0 resize-none overflow-hidden whitespace-pre-wrap break-words bg-transparent outline-none coarse:text-base ${className}`}
      onBlur={(event: FocusEvent<HTMLTextAreaElement>) => {
        onBlur?.(event);
        onSave?.(true);
      }}
      onKeyDown={(event: KeyboardEvent<HTMLTextAreaElement>) => {
        onKeyDown?.(event);
        if (event.defaultPrevented) return;
        if (event.key === 'Escape') endByKey(event, () => onCancel?.(event));
        if (event.key !== 'Enter' || event.shiftKey || !onSave) return;
        event.preventDefault();
        endByKey(event, () => onSave(false));
      }}
    />
  );
}
