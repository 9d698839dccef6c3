/*
 * Builds the handlers behind the account's screens from the form state, the validators and the
 * backend's client that the caller passes in. Apart from the logout, each handler goes through
 * `attempt`, which refuses invalid input before any request, keeps the loading flag and turns a
 * thrown failure into the form's error. The steps set after one request decide what the next one
 * means, above all which kind of code is sent and verified. The logout has its own path, because
 * it must finish even when the backend does not answer.
 */
import type { TFunction } from 'i18next';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import { type CloudClient, dropSession, getAuthRedirectUrl } from '../../services/cloudClient';
import type { AuthProblem } from './authErrors';
import type { useAuthForm } from './useAuthForm';

type Check = (input: string) => AuthProblem | null;
type FormState = Omit<
  ReturnType<typeof useAuthForm>,
  'loading' | 'authMode' | 'setAuthMode' | 'setIsRegistering' | 'rememberMe' | 'setRememberMe'
>;
type AuthDeps = FormState & {
  supabase: CloudClient;
  t: TFunction;
  validateEmail: Check;
  validatePassword: Check;
  validateOtp: Check;
  mapAuthError: (failure: unknown) => AuthProblem | null;
  onLogoutCleanup?: () => void;
};

const LONGEST_LOGOUT_MS = 5000;

/** The requests of the account's screens to the backend. If one fails, the form shows why. */
export function useAuthActions(deps: AuthDeps) {
  const { supabase, t, email, password, otp, isRegistering, step } = deps;
  const { setError, setSuccessMsg, setLoading, setStep, setEmail, setPassword, setOtp } = deps;
  const { validateEmail, validatePassword, validateOtp, mapAuthError, onLogoutCleanup } = deps;
  const { auth } = supabase;
  const toLogin = { emailRedirectTo: getAuthRedirectUrl('/login') };
  // A code must be verified under the type it was sent for. While registering, or in the step
  // `confirmEmail`, both the resending and the verification use `signup`; otherwise a sign-in code
  // goes out and is verified as `email`.
  const confirmsAddress = isRegistering || step === 'confirmEmail';

  return useStableFunctions({
    handleSendOtp: () =>
      attempt(validateEmail(email), async () => {
        if (confirmsAddress || (await isUnverified())) {
          await resendConfirmation();
          // For an existing but unconfirmed address, `confirmEmail` makes `confirmsAddress` true
          // from the next render on, so the code is then verified as `signup`. While registering,
          // that flag is true already and `otp` will do.
          setStep(isRegistering ? 'otp' : 'confirmEmail');
          return;
        }
        // Without `shouldCreateUser: false`, the client would create an account for an unknown
        // address.
        const options = { shouldCreateUser: false, ...toLogin };
        check(await auth.signInWithOtp({ email, options }));
        setStep('otp');
      }),

    handleResendConfirmation: () =>
      attempt(validateEmail(email), async () => {
        await resendConfirmation();
        setStep('confirmEmail');
      }),

    async handleVerifyOtp() {
      const type = confirmsAddress ? 'signup' : 'email';
      await attempt(validateOtp(otp), async () =>
        check(await auth.verifyOtp({ email, token: otp, type })),
      );
    },

    async handlePasswordLogin() {
      // The password is looked at only once the address is valid, so the form shows one problem at
      // a time.
      await attempt(validateEmail(email) ?? validatePassword(password), async () =>
        check(await auth.signInWithPassword({ email, password })),
      );
    },

    async handleSignUp() {
      await attempt(validateEmail(email) ?? validatePassword(password), async () => {
        try {
          const answer = await auth.signUp({ email, password, options: toLogin });
          check(answer);
          const { session, user } = answer.data;
          // The backend sends no code to an address that has an account. Only this empty list tells so.
          if (user?.identities?.length === 0) throw new Error('User already registered');
          // There is no session as long as the address waits for its confirmation, so the form
          // asks for the code.
          if (!session) setStep('otp');
        } catch (failure) {
          console.warn('[Auth] Sign-up failed:', failure);
          // Thrown on, so that `attempt` can show the reason in the form.
          throw failure;
        }
      });
    },

    async handleForgotPassword() {
      await attempt(validateEmail(email), async () => {
        const redirectTo = getAuthRedirectUrl('/reset-password');
        check(await auth.resetPasswordForEmail(email, { redirectTo }));
        setSuccessMsg(t('data.sync.resetPasswordSent'));
        setStep('login');
      });
    },

    async handleSavePassword(repeated: string) {
      // The rule for passwords comes before the comparison, so two equal but short entries are
      // told as too short.
      const problem =
        validatePassword(password) ??
        (password === repeated ? null : ('authPage.passwordMismatch' as const));
      await attempt(problem, async () => {
        const { error } = await auth.updateUser({ password });
        // The old password counts as saved, since the account has it already.
        if (error?.code !== 'same_password') check({ error });
        setPassword('');
        setSuccessMsg(t('authPage.resetDone'));
      });
    },

    /** Ends this device's session alone, also without a connection. */
    async handleLogout() {
      // This does not use `attempt`, since a failure here is only logged and the form is reset in
      // either case.
      setLoading(true);
      setError(null);
      setSuccessMsg(null);
      try {
        // If the sign-out wins the race, the later rejection of `failLate` stays harmless, because
        // `Promise.race` has already attached a handler to it.
        check(await Promise.race([signOut(), failLate()]));
      } catch (failure) {
        console.warn('[Auth] Logout failed or timed out:', failure);
        dropSession();
        // Without a session, this sends no request, but the client tells its listeners of the sign-out.
        signOut().catch(() => {});
      }
      setStep('login');
      setEmail('');
      setPassword('');
      setOtp('');
      onLogoutCleanup?.();
      setLoading(false);
    },
  });

  /** Answers whether the call succeeded. */
  async function attempt(problem: AuthProblem | null, call: () => Promise<void>): Promise<boolean> {
    // A null problem also clears the error of the attempt before.
    setError(problem);
    if (problem) return false;
    setSuccessMsg(null);
    setLoading(true);
    try {
      await call();
      return true;
    } catch (failure) {
      setError(mapAuthError(failure));
      return false;
    } finally {
      // Runs after success and failure alike, so the form cannot stay locked in its loading state.
      setLoading(false);
    }
  }

  async function isUnverified(): Promise<boolean> {
    const { data, error } = await supabase.rpc('is_user_unverified', { p_email: email });
    if (error) console.warn('[Auth] is_user_unverified rpc failed, fallback to OTP send:', error);
    // If the call failed, `data` is not true, so the address counts as verified and an ordinary
    // sign-in code is sent.
    return data === true;
  }

  async function resendConfirmation() {
    check(await auth.resend({ type: 'signup', email, options: toLogin }));
  }

  function signOut() {
    return auth.signOut({ scope: 'local' });
  }
}

/**
 * The client hands most failures back as a field instead of throwing them. Throwing them here lets
 * one `catch` deal with both kinds.
 */
function check({ error }: { error: unknown }) {
  if (error) throw error;
}

async function failLate(): Promise<never> {
  await new Promise((resolve) => setTimeout(resolve, LONGEST_LOGOUT_MS));
  throw new Error('signout_timeout');
}
