import { createClient, type SupabaseClient } from '@supabase/supabase-js';
import { getDesktopBridge } from '../bridge/pageHost';
import { readText, writeText } from '../storage/storedText';
import { hasBackend } from './hasBackend';
import { settings } from './settings';

export type CloudClient = Pick<
  SupabaseClient,
  'auth' | 'rpc' | 'functions' | 'from' | 'storage'
> & { localOnly?: true };

/** Keeps the session for the whole browser, or only for this tab, as the user chose. */
export const rememberMeAuthStorage = {
  getItem: (key: string) => readText(key, getSessionArea()),
  setItem: (key: string, text: string) => writeText(key, text, getSessionArea()),
  removeItem: (key: string) => writeText(key, null, getSessionArea()),
};

/**
 * The page's one client of the hosted backend. Its library is large: every module that imports this one
 * has to come after the first screen. `hasBackend` tells sooner whether there is anybody to ask.
 */
export const cloudClient: CloudClient = hasBackend()
  ? createClient(settings.backendUrl ?? '', settings.backendKey ?? '', {
      auth: {
        storage: rememberMeAuthStorage,
        autoRefreshToken: true,
        persistSession: true,
        detectSessionInUrl: true,
      },
    })
  : createLocalOnlyClient();

/** Has the same surface, so that its callers need not know that there is no backend. */
export function createLocalOnlyClient(): CloudClient {
  const error = Object.assign(new Error('Cloud sync is not configured'), {
    code: 'cloud_not_configured',
  });
  const refuse = async () => ({ data: null, error });
  const fail = () => {
    throw error;
  };
  const client = {
    localOnly: true,
    auth: {
      getSession: async () => ({ data: { session: null }, error: null }),
      onAuthStateChange: () => ({ data: { subscription: { unsubscribe() {} } } }),
      signInWithOtp: refuse,
      verifyOtp: refuse,
      signInWithPassword: refuse,
      signUp: refuse,
      resetPasswordForEmail: refuse,
      resend: refuse,
      updateUser: refuse,
      signOut: async () => ({ error: null }),
    },
    rpc: refuse,
    functions: { invoke: refuse },
    from: fail,
    storage: { from: fail },
  };
  return client as unknown as CloudClient;
}

/** Where the link in a mail leads. Nobody can open an installed application's own pages by a link. */
export function getAuthRedirectUrl(path: string): string {
  const isWebPage = location.protocol.startsWith('http') && !getDesktopBridge();
  return new URL(path, isWebPage ? location.origin : settings.publicOrigin).href;
}

function getSessionArea() {
  return readText('nefo-remember-me') === 'true' ? 'local' : 'session';
}
