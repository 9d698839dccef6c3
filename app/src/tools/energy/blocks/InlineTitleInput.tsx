import { CheckIcon } from 'lucide-react';
import { type FormEvent, useEffect, useEffectEvent, useRef } from 'react';
import { flushSync } from 'react-dom';
import { useTranslation } from 'react-i18next';
import { useNameDraft } from '../../../hooks/useNameDraft';
import { type DraftKey, storeDraft } from '../../../storage/drafts';
import { selectOffered } from '../../../ui/selectOffered';

type InlineTitleInputProps = {
  label: string;
  /** The id of what gets the title, or another name for a new action. */
  id: string;
  value?: string;
  placeholder?: string;
  /** Saves when the focus leaves. If false, a text stays open until it is sent. */
  saveOnBlur?: boolean;
  onSave: (title: string) => void;
  onCancel: () => void;
  /** Called when Enter has saved a text, so that one can go on typing in the next field. */
  onNext?: () => void;
  className?: string;
};

/**
 * For a field that has the focus already, but shows only when something is typed. Until then, the
 * button behind it stays. A button alone would get no words, and no input method works on it.
 */
export const WAITING_FIELD = 'peer has-[:placeholder-shown]:sr-only';
export const BEHIND_FIELD =
  'peer-has-[:placeholder-shown]:outline-2 outline-accent outline-offset-2 peer-has-[input:not(:placeholder-shown)]:hidden';

/** A field in the place of a title, as wide as its text. */
export function InlineTitleInput({
  label,
  id,
  value = '',
  placeholder,
  saveOnBlur = true,
  onSave,
  onCancel,
  onNext,
  className = '',
}: InlineTitleInputProps) {
  const { t } = useTranslation();
  const draftKey: DraftKey = `nefo-energy-draft:${id}`;
  const [text, setText] = useNameDraft(draftKey, value);
  const isFinished = useRef(false);
  const field = useRef<HTMLFormElement>(null);

  // Removing the field also blurs it, and `onBlur` would save a second time.
  const finish = (act: () => void) => {
    if (isFinished.current) return;
    isFinished.current = true;
    storeDraft(draftKey, null);
    act();
  };
  const save = () => (text === value ? onCancel() : onSave(text));

  // Saves the text when the field is removed from outside, as when editing ends, or goes with its page.
  const leave = useEffectEvent(() => {
    if (text.trim()) finish(save);
  });
  useEffect(() => {
    const form = field.current;
    const leaveWithPage = () => flushSync(() => leave());
    // The menu is stored by listeners that come after these.
    window.addEventListener('beforeunload', leaveWithPage, true);
    window.addEventListener('pagehide', leaveWithPage, true);
    return () => {
      window.removeEventListener('beforeunload', leaveWithPage, true);
      window.removeEventListener('pagehide', leaveWithPage, true);
      if (!form?.isConnected) leave();
    };
  }, []);

  const finishByKey = (form: HTMLFormElement, act: () => void) => {
    const place = form.parentElement;
    flushSync(() => finish(act));
    // After a key, the focus goes to the button that took the field's place.
    place?.querySelector('button')?.focus();
  };

  return (
    <form
      ref={field}
      className={`flex min-w-0 max-w-full items-center gap-1 ${className}`}
      onSubmit={(event: FormEvent<HTMLFormElement>) => {
        event.preventDefault();
        finishByKey(event.currentTarget, save);
        if (text.trim()) onNext?.();
      }}
      onKeyDown={(event) => {
        if (event.key !== 'Escape') return;
        // Without this, the same key would also close the dialog or window around the field.
        event.preventDefault();
        event.stopPropagation();
        finishByKey(event.currentTarget, onCancel);
      }}
      // Dragging selected text must not start a drag of the action or block around the field.
      onDragStart={(event) => event.stopPropagation()}
      onBlur={({ currentTarget, relatedTarget }) => {
        if (currentTarget.contains(relatedTarget)) return;
        if (saveOnBlur) finish(save);
        else if (!text.trim()) finish(onCancel);
      }}
    >
      <input
        // biome-ignore lint/a11y/noAutofocus: the user opened the field to type.
        autoFocus
        value={text}
        onFocus={selectOffered(value)}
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
