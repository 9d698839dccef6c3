/*
 * A required text field for passwords with a button that shows or hides what was typed. The value
 * belongs to the caller; only the visibility is kept here.
 */
import { EyeIcon, EyeOffIcon } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { TextField } from '../../ui/TextField';

type PasswordFieldProps = {
  label: ReactNode;
  hint?: ReactNode;
  name?: string;
  value: string;
  onChange: (password: string) => void;
  /**
   * Tells password managers whether to offer a new password or to fill in the stored one.
   */
  isNew?: boolean;
};

export function PasswordField({
  isNew,
  onChange,
  name = 'password',
  ...field
}: PasswordFieldProps) {
  const { t } = useTranslation();
  // Each mounted field starts hidden. A caller that gives the field a new `key` hides the password
  // again.
  const [isShown, show] = useState(false);
  const Icon = isShown ? EyeOffIcon : EyeIcon;
  return (
    <TextField
      {...field}
      name={name}
      type={isShown ? 'text' : 'password'}
      autoComplete={isNew ? 'new-password' : 'current-password'}
      required
      minLength={6}
      onChange={({ target }) => onChange(target.value)}
      button={
        <button
          type="button"
          aria-label={isShown ? t('authPage.hidePassword') : t('authPage.showPassword')}
          aria-pressed={isShown}
          onClick={() => show(!isShown)}
          className="press grid size-11 place-items-center text-muted enabled:hover:text-ink"
        >
          <Icon className="size-4" />
        </button>
      }
    />
  );
}
