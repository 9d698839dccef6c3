import { SearchIcon, XIcon } from 'lucide-react';
import { type ComponentProps, useRef } from 'react';
import { useTranslation } from 'react-i18next';

type SearchFieldProps = Omit<ComponentProps<'input'>, 'onChange' | 'value'> & {
  value: string;
  onChange: (text: string) => void;
};

/** A search begins with the first letter, so there is nothing to send and one thing to clear. */
export function SearchField({
  value,
  onChange,
  placeholder,
  className = '',
  ...props
}: SearchFieldProps) {
  const { t } = useTranslation();
  const field = useRef<HTMLInputElement>(null);
  return (
    <div className={`relative ${className}`}>
      <SearchIcon className="pointer-events-none absolute inset-y-0 start-3.5 my-auto size-4 text-muted" />
      <input
        ref={field}
        value={value}
        onChange={({ target }) => onChange(target.value)}
        placeholder={placeholder}
        aria-label={placeholder}
        className="ph-no-capture h-10 w-full rounded-control border border-line bg-sunken px-10 text-body text-ink outline-none transition placeholder:text-muted focus:border-faint coarse:h-11 coarse:text-base"
        {...props}
      />
      {value && (
        <button
          type="button"
          title={t('common.clear')}
          aria-label={t('common.clear')}
          onClick={() => {
            onChange('');
            field.current?.focus();
          }}
          className="press absolute inset-y-0 end-1 my-auto grid size-8 place-items-center rounded-full text-muted hover:text-ink coarse:size-11"
        >
          <XIcon className="size-4" />
        </button>
      )}
    </div>
  );
}
