/*
 * Takes a new password twice and hands the repetition to the account's save action, which reads
 * the first one from the shared state. Once a success message stands there, the fields give way to
 * a single button that leaves the form.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { AuthForm, LinkButton, SubmitButton } from './AuthForm';
import { PasswordField } from './PasswordField';
import { useAuth } from './useAuth';

/** Opens after the link in a reset mail, which has already signed the user in. */
export function NewPasswordForm() {
  const { t } = useTranslation();
  const auth = useAuth();
  const { user, password, loading, successMsg } = auth;
  // Held only here, so the repetition is gone when the form closes.
  const [repeated, setRepeated] = useState('');

  // Messages are shared by the account's forms, so they are cleared here and don't turn up in the
  // next one.
  const leave = () => {
    auth.setStep('active');
    auth.setError(null);
    auth.setSuccessMsg(null);
  };

  // `AuthForm` shows the message itself. Without fields, its submit only leaves, so the password
  // can't be sent a second time.
  if (successMsg) {
    return (
      <AuthForm title={t('authPage.resetTitle')} email={user?.email} onSubmit={leave}>
        <SubmitButton>{t('authPage.back')}</SubmitButton>
      </AuthForm>
    );
  }
  return (
    <AuthForm
      title={t('authPage.resetTitle')}
      email={user?.email}
      onSubmit={() => auth.handleSavePassword(repeated)}
      fields={
        <>
          <PasswordField
            label={t('authPage.newPassword')}
            hint={t('data.sync.passwordHint')}
            isNew
            value={password}
            onChange={(text) => {
              auth.setPassword(text);
              auth.setError(null);
            }}
          />
          <PasswordField
            label={t('authPage.confirmPassword')}
            name="repeated-password"
            isNew
            value={repeated}
            onChange={(text) => {
              setRepeated(text);
              auth.setError(null);
            }}
          />
          <SubmitButton>
            {loading ? t('authPage.savingPassword') : t('authPage.savePassword')}
          </SubmitButton>
        </>
      }
    >
      <LinkButton onClick={leave}>{t('authPage.back')}</LinkButton>
    </AuthForm>
  );
}
