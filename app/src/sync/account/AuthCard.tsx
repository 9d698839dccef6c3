import { launchIconDataUrl } from '../../content/brand/launchIcon';
import { LoginForm, type LoginFormProps } from './LoginForm';
import { NewPasswordForm } from './NewPasswordForm';
import { useAuth } from './useAuth';

/** The form to sign in or to open an account or, after a reset mail, to choose a new password. */
export function AuthCard(props: Pick<LoginFormProps, 'onModeChange' | 'preferredLoginMode'>) {
  const { step } = useAuth();
  return (
    <section className="mx-auto w-full max-w-md rounded-inner border border-line bg-surface p-5 sm:p-6">
      <img
        src={launchIconDataUrl}
        alt="Tavrin"
        width={48}
        height={48}
        className="mx-auto mb-4 rounded-note"
      />
      {step === 'resetPassword' ? (
        <NewPasswordForm />
      ) : (
        <LoginForm {...props} loginTitleKey="authPage.welcome" />
      )}
    </section>
  );
}
