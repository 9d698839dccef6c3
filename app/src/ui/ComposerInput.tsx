import {
  type ButtonHTMLAttributes,
  type ChangeEventHandler,
  type ElementType,
  type FormEvent,
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
  type Ref,
  type TextareaHTMLAttributes,
  useLayoutEffect,
  useRef,
} from 'react';
import { isTextEntryTarget } from '../writing/isTextEntryTarget';
import { textHeight } from './textHeight';

/** The classes of form and button, for composers with a layout of their own. */
export const composerFormClass = 'composer';
export const composerSendButtonClass = 'composer-send touch-target press';

/**
 * Leaves the focus in the field at a press on a button, so that the on-screen keyboard stays open. The button may be
 * disabled, as at the second press of a double click. A press beside the field is meant for it, and so is one that sends
 * its text while the caret is in another one.
 */
export function keepComposerFocus(event: MouseEvent) {
  const target = event.target as Element;
  if (isTextEntryTarget(target)) return;
  event.preventDefault();
  const isSent = target.closest('[type=submit]') && isTextEntryTarget(document.activeElement);
  if (target.closest('button') && !isSent) return;
  event.currentTarget.querySelector<HTMLElement>(':read-write')?.focus({ preventScroll: true });
}

type FieldElement = HTMLInputElement | HTMLTextAreaElement;

type ComposerInputProps = {
  value: string;
  onChange: ChangeEventHandler<FieldElement>;
  onSubmit: (event: FormEvent<HTMLFormElement>) => void;
  placeholder?: string;
  multiline?: boolean;
  rows?: number;
  /** Replaces the plain field, for example by an editor that shows links as chips. */
  editor?: ElementType;
  inputProps?: TextareaHTMLAttributes<FieldElement> & {
    [name: `data-${string}`]: string | undefined;
  };
  inputRef?: Ref<FieldElement>;
  icon?: ReactNode;
  beforeButton?: ReactNode;
  button?: ReactNode;
  buttonProps?: ButtonHTMLAttributes<HTMLButtonElement>;
  buttonDisabled?: boolean;
  formClassName?: string;
  wrapperClassName?: string;
  inputClassName?: string;
  iconWrapperClassName?: string;
  buttonClassName?: string;
};

/** A field with a send button. `installImeGuard` keeps an unfinished word from being sent. */
export function ComposerInput({
  value,
  onChange,
  onSubmit,
  placeholder,
  multiline = false,
  rows = 1,
  editor,
  inputProps = {},
  inputRef,
  icon,
  beforeButton,
  button,
  buttonProps = {},
  buttonDisabled = false,
  formClassName = '',
  wrapperClassName = '',
  inputClassName = '',
  iconWrapperClassName = '',
  buttonClassName = '',
}: ComposerInputProps) {
  const form = useRef<HTMLFormElement>(null);
  const Field = editor ?? (multiline ? 'textarea' : 'input');

  useLayoutEffect(() => {
    const area = form.current?.querySelector('textarea');
    // An empty field is not measured: in a long list, that would cost a second layout per new task.
    if (area) area.style.height = value ? `${textHeight(area)}px` : '';
  }, [value]);

  const content = (
    <>
      {icon && <span className={iconWrapperClassName}>{icon}</span>}
      <Field
        {...inputProps}
        ref={inputRef}
        value={value}
        onChange={onChange}
        placeholder={placeholder}
        rows={multiline ? rows : undefined}
        className={`composer-field ph-no-capture ${inputClassName}`}
        onKeyDown={(event: KeyboardEvent<FieldElement>) => {
          inputProps.onKeyDown?.(event);
          const isNewLine = multiline && event.shiftKey;
          if (event.key !== 'Enter' || isNewLine || event.defaultPrevented) return;
          // The browser submits no form whose button is disabled, and none from an editable element.
          event.preventDefault();
          form.current?.requestSubmit();
        }}
      />
      {beforeButton}
      {button && (
        <button
          type="submit"
          aria-label={buttonProps.title}
          {...buttonProps}
          disabled={buttonDisabled}
          className={`${composerSendButtonClass} ${buttonClassName}`}
        >
          {button}
        </button>
      )}
    </>
  );

  return (
    <form
      ref={form}
      className={`${composerFormClass} ${formClassName}`}
      onMouseDown={keepComposerFocus}
      onSubmit={(event) => {
        event.preventDefault();
        // Disabled while the field is empty, the button would lose the focus that the keyboard gave it.
        const hasButtonFocus = form.current?.querySelector('[type=submit]:focus');
        if (hasButtonFocus) form.current?.querySelector<HTMLElement>('.composer-field')?.focus();
        onSubmit(event);
      }}
    >
      {wrapperClassName ? <div className={wrapperClassName}>{content}</div> : content}
    </form>
  );
}
