/*
 * Renders a controlled text input with a search icon and a button that clears it. The text lives
 * with the caller: each change goes out through `onChange` as a plain string and shows only once
 * it comes back as `value`. The clear button exists only while `value` is not empty. `isFolded`
 * merely picks one of two class sets, so folding needs no state here.
 */
import { SearchIcon, XIcon } from 'lucide-react';
import { type ComponentProps, useRef } from 'react';
import { useTranslation } from 'react-i18next';

/**
 * The native `onChange` is left out because it passes an event, while callers here get the text
 * itself.
 */
type SearchFieldProps = Omit<ComponentProps<'input'>, 'onChange' | 'value'> & {
  value: string;
  onChange: (text: string) => void;
  /** Shows only the icon until the field has the focus or a text. */
  isFolded?: boolean;
};

/** A search field without a button to send, since callers search with each key stroke. */
export function SearchField({
  value,
  onChange,
  placeholder,
  isFolded = false,
  className = '',
  ...props
}: SearchFieldProps) {
  const { t } = useTranslation();
  const field = useRef<HTMLInputElement>(null);
  // The folded look depends on a placeholder. Without one, `:placeholder-shown` does not match, so
  // the field would stand open even when empty.
  const look = isFolded ? FOLDED : OPEN;
  return (
    <div className={`relative ${look.frame} ${className}`}>
      <SearchIcon
        className={`pointer-events-none absolute inset-y-0 my-auto size-4 text-muted ${look.icon}`}
      />
      <input
        ref={field}
        value={value}
        onChange={({ target }) => onChange(target.value)}
        placeholder={placeholder}
        aria-label={placeholder}
        enterKeyHint="search"
        className={`ph-no-capture w-full text-ink outline-none transition placeholder:text-muted coarse:text-base ${look.input}`}
        {...props}
      />
      {value && (
        <button
          type="button"
          title={t('common.clear')}
          aria-label={t('common.clear')}
          onClick={() => {
            // Once the caller applies the empty text, this button disappears. Moving the focus to
            // the input keeps the keyboard user in place, and a folded field stays open.
            onChange('');
            field.current?.focus();
          }}
          className={`press absolute inset-y-0 my-auto grid place-items-center rounded-full text-muted hover:text-ink coarse:size-11 ${look.clear}`}
        >
          <XIcon className="size-4" />
        </button>
      )}
    </div>
  );
}

/**
 * The side padding makes room for the icon and the button. In spacing units, the icon starts at
 * 3.5 and is 4 wide, so it ends at 7.5, and the text starts at 10.
 */
const OPEN = {
  frame: '',
  icon: 'start-3.5',
  input:
    'h-10 rounded-control border border-line bg-sunken px-10 text-body focus:border-faint coarse:h-11',
  clear: 'end-1 size-8',
};

// The field unfolds by its own state in CSS, so a text that the caller sets opens it too.
const FOLDED = {
  frame:
    'h-7 w-7 overflow-clip rounded-full transition-[width,background-color] duration-(--motion-enter) hover:bg-sunken has-focus:w-full has-focus:bg-sunken has-[input:not(:placeholder-shown)]:w-full has-[input:not(:placeholder-shown)]:bg-sunken coarse:h-11 coarse:w-11',
  icon: 'start-1.5 coarse:start-3.5',
  input:
    'h-full cursor-pointer rounded-full bg-transparent text-note not-placeholder-shown:ps-7.5 not-placeholder-shown:pe-7 placeholder:opacity-0 focus:cursor-text focus:ps-7.5 focus:pe-7 focus:placeholder:opacity-100 coarse:not-placeholder-shown:px-10 coarse:focus:px-10',
  clear: 'end-0.5 size-6',
};
