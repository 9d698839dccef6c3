/*
 * Shows one of two forms, depending on the account's step: the fields for address and password, or
 * the form for a mailed code. What the user types and the chosen mode live in the shared account
 * state, and `submit` picks the matching action from them. Only the countdown between two mails is
 * held here. As this component stays mounted while the two forms change places, going back from
 * the code doesn't shorten the wait.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { rememberSession } from '../../services/cloudClient';
import { Checkbox } from '../../ui/Checkbox';
import { TextField } from '../../ui/TextField';
import { AuthForm, LinkButton, SubmitButton, useIsBlocked } from './AuthForm';
import { CodeForm } from './CodeForm';
import { PasswordField } from './PasswordField';
import { useAuth } from './useAuth';

export type LoginFormProps = {
  /**
   * Called after each switch with the new mode: true when the registration opens, false when the
   * user returns to signing in.
   */
  onModeChange?: (isRegistering: boolean) => void;
  /** The way to sign in that is offered when the user comes back from the registration. */
  preferredLoginMode?: 'password' | 'otp';
  loginTitleKey?: 'authPage.loginTitle' | 'authPage.welcome';
};

const RESEND_SECONDS = 60;

/** The form to sign in by password or by a code from a mail, and to open an account. */
export function LoginForm({
  onModeChange,
  preferredLoginMode = 'password',
  loginTitleKey = 'authPage.loginTitle',
}: LoginFormProps) {
  const { t } = useTranslation();
  const auth = useAuth();
  const { email, password, authMode, isRegistering, rememberMe, step, error } = auth;
  const isBlocked = useIsBlocked();
  const [cooldown, setCooldown] = useCountdown();
  // Both steps wait for a code and share one form and one action. They are tested before the mode,
  // which may still be `otp` while the code is being entered.
  const isCodeStep = step === 'otp' || step === 'confirmEmail';
  const sendsCode = !isCodeStep && authMode === 'otp';
  // False at zero, which React renders as nothing; otherwise a suffix such as " (60s)".
  const wait = cooldown > 0 && ` (${cooldown}s)`;

  const clearMessages = () => {
    auth.setError(null);
    auth.setSuccessMsg(null);
  };

  // The wait begins only when `send` resolves to true, so after a failure the user can try again
  // at once. Both kinds of mail, the code and the repeated confirmation, share this one countdown.
  const coolDownAfter = async (send: () => Promise<boolean>) => {
    if (!cooldown && (await send())) setCooldown(RESEND_SECONDS);
  };

  const submit = () => {
    // Another window may have chosen otherwise since this form was opened. `hasAccount` also relies on this key.
    rememberSession(rememberMe);
    if (isCodeStep) auth.handleVerifyOtp();
    else if (sendsCode) coolDownAfter(auth.handleSendOtp);
    else if (isRegistering) auth.handleSignUp();
    else auth.handlePasswordLogin();
  };

  const switchRegistration = () => {
    auth.setIsRegistering(!isRegistering);
    // `isRegistering` is still the old value here. Opening the registration always selects the
    // password, since a new account is opened with one; coming back selects the preferred mode.
    auth.setAuthMode(isRegistering ? preferredLoginMode : 'password');
    auth.setStep('login');
    auth.setOtp('');
    // The address is kept for the other form, but the password has to be typed again.
    auth.setPassword('');
    clearMessages();
    onModeChange?.(!isRegistering);
  };

  // This return must stay below all hooks, because React needs the same hooks in the same order on
  // each render.
  if (isCodeStep) {
    return (
      <CodeForm
        onSubmit={submit}
        onChange={clearMessages}
        resendButton={
          <LinkButton disabled={cooldown > 0} onClick={() => coolDownAfter(auth.handleSendOtp)}>
            {t('data.sync.resendOtp')}
            {wait}
          </LinkButton>
        }
      />
    );
  }

  return (
    <AuthForm
      title={isRegistering ? t('authPage.registerTitle') : t(loginTitleKey)}
      onSubmit={submit}
      fields={
        <>
          <TextField
            label={t('authPage.email')}
            name="email"
            type="email"
            autoComplete="email"
            required
            placeholder="you@example.com"
            value={email}
            onChange={({ target }) => {
              auth.setEmail(target.value);
              clearMessages();
            }}
          />
          {authMode === 'password' && (
            <PasswordField
              // The other form gets a field of its own, in which the password is hidden again.
              key={String(isRegistering)}
              label={t('data.sync.password')}
              hint={isRegistering && t('data.sync.passwordHint')}
              isNew={isRegistering}
              value={password}
              onChange={(text) => {
                auth.setPassword(text);
                clearMessages();
              }}
            />
          )}
          {!isRegistering && (
            <div className="-my-1 flex flex-wrap items-center justify-between gap-x-4">
              <label className="flex cursor-pointer items-center gap-1.5 text-note coarse:-ms-3 coarse:gap-0">
                <Checkbox
                  checked={rememberMe}
                  onChange={() => {
                    // Stored at once as well as on submit. `rememberMe` keeps its old value until
                    // the next render, so both calls get the negated one.
                    auth.setRememberMe(!rememberMe);
                    rememberSession(!rememberMe);
                  }}
                />
                {t('data.sync.rememberMe')}
              </label>
              {authMode === 'password' && (
                <LinkButton onClick={auth.handleForgotPassword}>
                  {t('data.sync.forgotPassword')}
                </LinkButton>
              )}
            </div>
          )}
          <SubmitButton disabled={isBlocked || (sendsCode && cooldown > 0)}>
            {sendsCode
              ? t('data.sync.sendOtp')
              : isRegistering
                ? t('data.sync.register')
                : t('data.sync.login')}
            {sendsCode && wait}
          </SubmitButton>
        </>
      }
    >
      {error === 'data.sync.errors.emailNotConfirmed' && (
        <LinkButton
          disabled={cooldown > 0}
          onClick={() => coolDownAfter(auth.handleResendConfirmation)}
        >
          {t('data.sync.resendOtp')}
        </LinkButton>
      )}
      {!isRegistering && (
        <LinkButton
          onClick={() => {
            // Changing the way to sign in leaves address and password in the state, unlike
            // switching to the registration.
            auth.setAuthMode(authMode === 'otp' ? 'password' : 'otp');
            clearMessages();
          }}
        >
          {authMode === 'otp' ? t('data.sync.usePassword') : t('data.sync.useOtp')}
        </LinkButton>
      )}
      <LinkButton onClick={switchRegistration}>
        {isRegistering ? t('data.sync.useLogin') : t('data.sync.useRegister')}
      </LinkButton>
    </AuthForm>
  );
}

/**
 * Counts down to zero in steps of one second. Each new value starts one timer, which sets the next
 * value: 60 leads to 59, and so on until 0, where no further timer starts.
 */
function useCountdown() {
  const [seconds, setSeconds] = useState(0);
  useEffect(() => {
    if (!seconds) return;
    const timer = setTimeout(() => setSeconds(seconds - 1), 1000);
    // Runs before the next value's effect and on unmount, so two timers never count at the same
    // time.
    return () => clearTimeout(timer);
  }, [seconds]);
  return [seconds, setSeconds] as const;
}
