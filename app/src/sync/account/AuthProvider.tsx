import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { cloudClient } from '../../services/cloudClient';
// The desktop application's settings find it in this window.
import '../../services/manageCloudTaskApi';
import { readSession } from '../../services/storedSession';
import { writeText } from '../../storage/storedText';
import { mapAuthError, validateEmail, validateOtp, validatePassword } from './authErrors';
import { AuthContext } from './useAuth';
import { useAuthActions } from './useAuthActions';
import { useAuthForm } from './useAuthForm';
import { useSessionUser } from './useSessionUser';

/** Holds the account for all screens. */
export function AuthProvider({ children }: { children: ReactNode }) {
  const { t } = useTranslation();
  const user = useSessionUser();
  const form = useAuthForm();
  const { setStep, setPassword, setOtp, setError, setSuccessMsg } = form;
  const actions = useAuthActions({
    ...form,
    ...{ t, validateEmail, validatePassword, validateOtp, mapAuthError },
    supabase: cloudClient,
    onLogoutCleanup: removeVault,
  });

  const [knownId, setKnownId] = useState<string>();
  if (user?.id !== knownId) {
    setKnownId(user?.id);
    if (!user) setStep('login');
    else setStep(isResetPage() ? 'resetPassword' : 'active');
    // Should the session end, nobody finds them in the form.
    setPassword('');
    setOtp('');
    setError(null);
    setSuccessMsg(null);
  }

  const isSignedIn = user !== null;
  const expectsSession = useRef(false);
  useEffect(() => {
    if (!isSignedIn && expectsSession.current) {
      const detail = { kind: 'signed_out' } as const;
      window.dispatchEvent(new CustomEvent('nefo-sync-toast', { detail }));
    }
    expectsSession.current = isSignedIn;
  }, [isSignedIn]);
  const handleLogout = () => {
    expectsSession.current = false;
    return actions.handleLogout();
  };

  const explainLink = useEffectEvent((failure: object | null) => {
    if (failure) setError(mapAuthError(('details' in failure && failure.details) || failure));
    else if (isResetPage() && !readSession()) setError('authPage.resetLinkRequired');
  });
  useEffect(() => {
    // The client has read by then what a mail's link brought along.
    cloudClient.auth.initialize().then(({ error }) => explainLink(error));
  }, []);

  return <AuthContext value={{ user, ...form, ...actions, handleLogout }}>{children}</AuthContext>;
}

/** The link in a reset mail leads there, and whoever is signed in by then chooses a new password. */
const isResetPage = () => /^\/reset-password\/?$/.test(location.pathname);

/** Earlier versions kept a key here that opened the account's data. */
function removeVault() {
  writeText('nefo-vault-passphrase', null, 'session');
  for (const key of ['nefo-vault-passphrase', 'nefo-vault-key-id', 'nefo-vault-salt']) {
    writeText(key, null);
  }
}
