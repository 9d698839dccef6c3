/*
 * Asks for the eight digits from a mail and keeps them in the shared account state, while sending,
 * clearing messages and the resend button come from the caller. The button that sends stays
 * disabled until the code has its full length.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { TextField } from '../../ui/TextField';
import { AuthForm, LinkButton, SubmitButton, useIsBlocked } from './AuthForm';
import { useAuth } from './useAuth';

type CodeFormProps = { onSubmit: () => void; onChange: () => void; resendButton: ReactNode };

/** The form for the code from a mail. */
export function CodeForm({ onSubmit, onChange, resendButton }: CodeFormProps) {
  const { t } = useTranslation();
  const { email, otp, setOtp, setStep } = useAuth();
  const isBlocked = useIsBlocked();
  return (
    <AuthForm
      title={t('data.sync.confirmEmail.title')}
      email={email}
      onSubmit={onSubmit}
      fields={
        <>
          <TextField
            label={t('authPage.code')}
            name="code"
            autoComplete="one-time-code"
            inputMode="numeric"
            pattern="\d{8}"
            required
            autoFocus
            value={otp}
            onChange={({ target }) => {
              // Cleaned on each change, so the state holds at most eight plain digits: "12
              // 3456-78" becomes "12345678", and a ninth digit is dropped.
              setOtp(readCode(target.value));
              onChange();
            }}
            className="[&_input]:text-center [&_input]:text-lg [&_input]:tabular-nums [&_input]:tracking-[0.3em]"
          />
          <SubmitButton disabled={isBlocked || otp.length !== 8}>
            {t('data.sync.verifyCode')}
          </SubmitButton>
        </>
      }
    >
      <LinkButton
        onClick={() => {
          // Only the step and the code are reset. The address stays, so the user needn't type it
          // again.
          setStep('login');
          setOtp('');
          onChange();
        }}
      >
        {t('common.back')}
      </LinkButton>
      {resendButton}
    </AuthForm>
  );
}

/** A pasted code may bring blanks and hyphens, and Chinese keyboards write wide digits. */
const readCode = (text: string) => text.normalize('NFKC').replace(/\D/g, '').slice(0, 8);
