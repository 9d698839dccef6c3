import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { cloudClient } from '../../services/cloudClient';
// Adds a function to this window by which the desktop application's settings reach the account.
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
    t,
    validateEmail,
    validatePassword,
    validateOtp,
    mapAuthError,
    supabase: cloudClient,
    onLogoutCleanup: removeVault,
  });

  const [knownId, setKnownId] = useState<string>();
  if (user?.id !== knownId) {
    setKnownId(user?.id);
    if (!user) setStep('login');
    else setStep(isResetPage() ? 'resetPassword' : 'active');
    // Password and code must not stand in the form when the session ends later.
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
    // By then, the client has read the session or the error that the link in a mail has brought.
    cloudClient.auth.initialize().then(({ error }) => explainLink(error));
  }, []);

  return <AuthContext value={{ user, ...form, ...actions, handleLogout }}>{children}</AuthContext>;
}

/** The page for a new password. The link in a reset mail leads there and signs the user in. */
const isResetPage = () => /^\/reset-password\/?$/.test(location.pathname);

/** Removes the key with which earlier versions opened the account's data. */
function removeVault() {
  writeText('nefo-vault-passphrase', null, 'session');
  for (const key of ['nefo-vault-passphrase', 'nefo-vault-key-id', 'nefo-vault-salt']) {
    writeText(key, null);
  }
}
