import { CheckIcon } from 'lucide-react';
import { type FormEvent, useEffect, useEffectEvent, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { useTranslation } from 'react-i18next';

type InlineTitleInputProps = {
  label: string;
  value?: string;
  placeholder?: string;
  /** Otherwise a text stays open until it is sent, and an empty field closes. */
  saveOnBlur?: boolean;
  onSave: (title: string) => void;
  onCancel: () => void;
  className?: string;
};

/** Takes the place of what it names, and is as wide as the text in it. */
export function InlineTitleInput({
  label,
  value = '',
  placeholder,
  saveOnBlur = true,
  onSave,
  onCancel,
  className = '',
}: InlineTitleInputProps) {
  const { t } = useTranslation();
  const [text, setText] = useState(value);
  const isFinished = useRef(false);
  const field = useRef<HTMLFormElement>(null);

  // Taking the field away takes its focus too, which would save a second time.
  const finish = (act: () => void) => {
    if (isFinished.current) return;
    isFinished.current = true;
    act();
  };
  const save = () => (text === value ? onCancel() : onSave(text));

  // Whatever takes the field away, for example the end of editing: nothing typed is lost.
  const leave = useEffectEvent(() => {
    if (text.trim()) finish(save);
  });
  useEffect(() => {
    const form = field.current;
    return () => {
      if (!form?.isConnected) leave();
    };
  }, []);

  const finishByKey = (form: HTMLFormElement, act: () => void) => {
    const place = form.parentElement;
    flushSync(() => finish(act));
    // The keyboard goes on where the field was.
    place?.querySelector('button')?.focus();
  };

  return (
    <form
      ref={field}
      className={`flex min-w-0 max-w-full items-center gap-1 ${className}`}
      onSubmit={(event: FormEvent<HTMLFormElement>) => {
        event.preventDefault();
        finishByKey(event.currentTarget, save);
      }}
      onKeyDown={(event) => {
        if (event.key !== 'Escape') return;
        // What lies around the field would close too.
        event.preventDefault();
        event.stopPropagation();
        finishByKey(event.currentTarget, onCancel);
      }}
      // Selected text can be dragged too, without what the field stands in.
      onDragStart={(event) => event.stopPropagation()}
      onBlur={({ currentTarget, relatedTarget }) => {
        if (currentTarget.contains(relatedTarget)) return;
        if (saveOnBlur) finish(save);
        else if (!text.trim()) finish(onCancel);
      }}
    >
      <input
        // biome-ignore lint/a11y/noAutofocus: whoever opened it wants to type.
        autoFocus
        value={text}
        onFocus={({ target }) => target.select()}
        onChange={({ target }) => setText(target.value)}
        aria-label={label}
        placeholder={placeholder}
        className="ph-no-capture field-sizing-content min-w-8 bg-transparent outline-hidden placeholder:text-current/60 coarse:text-base"
      />
      <button
        type="submit"
        title={t('common.confirm')}
        className="touch-target press grid size-4 shrink-0 place-items-center rounded-full bg-solid text-on-solid"
      >
        <CheckIcon aria-hidden className="size-2.5" />
      </button>
    </form>
  );
}
