import { createClient, type SupabaseClient } from '@supabase/supabase-js';
import { getDesktopBridge } from '../bridge/pageHost';
import { reportLocalFailure } from '../storage/reportLocalFailure';
import { readText, writeText } from '../storage/storedText';
import { hasBackend } from './hasBackend';
import { settings } from './settings';
import { getSessionArea, REMEMBER_KEY, readSession, SESSION_KEY } from './storedSession';

export type CloudClient = Pick<
  SupabaseClient,
  'auth' | 'rpc' | 'functions' | 'from' | 'storage'
> & { localOnly?: true };

const REQUEST_MS = 20_000;
/** Less than the user waits for a sign-out. */
const SIGN_OUT_MS = 4000;

export const rememberMeAuthStorage = {
  getItem: (key: string) => readText(key, getSessionArea()),
  setItem(key: string, text: string) {
    try {
      writeText(key, text, getSessionArea());
    } catch (error) {
      reportLocalFailure(error);
      throw error;
    }
  },
  removeItem(key: string) {
    // Another choice since then must not bring back who has signed out.
    writeText(key, null, 'local');
    writeText(key, null, 'session');
  },
};

/**
 * The page's one client of the hosted backend. Its library is large: every module that imports this one
 * has to come after the first screen. `hasBackend` tells sooner whether there is anybody to ask.
 */
export const cloudClient: CloudClient = hasBackend()
  ? createClient(settings.backendUrl ?? '', settings.backendKey ?? '', {
      auth: {
        storage: rememberMeAuthStorage,
        storageKey: SESSION_KEY,
        autoRefreshToken: true,
        persistSession: true,
        detectSessionInUrl: true,
      },
      global: { fetch: fetchFromBackend },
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
      initialize: async () => ({ error: null }),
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

/** Forgets the session without asking the backend. */
export const dropSession = () => rememberMeAuthStorage.removeItem(SESSION_KEY);

export function rememberSession(remember: boolean) {
  try {
    writeText(REMEMBER_KEY, String(remember));
  } catch (error) {
    reportLocalFailure(error);
  }
}

export async function fetchFromBackend(
  input: RequestInfo | URL,
  init?: RequestInit,
): Promise<Response> {
  const [, request] = String(input).match(/\/auth\/v1\/(\w+)/) ?? [];
  if (!request) return fetchAsUser(input, init);
  // The client asks for one thing about the account at a time: a lost answer would block all others.
  const limit = request === 'logout' ? SIGN_OUT_MS : REQUEST_MS;
  const answer = await fetch(input, { ...init, signal: AbortSignal.timeout(limit) });
  if (!answer.ok || !/^(signup|token|verify)$/.test(request)) return answer;
  // Without the backend's time the client reckons by this device's clock, which may be hours off.
  const { expires_at: _, ...session } = await answer.json();
  return Response.json(session, answer);
}

/** A token may end sooner than the session says: then a new one gets its chance. */
async function fetchAsUser(input: RequestInfo | URL, init?: RequestInit): Promise<Response> {
  const answer = await fetch(input, init);
  const headers = new Headers(init?.headers);
  const session = readSession();
  // Whoever has signed in since must not get what was meant for somebody else.
  const isOurs = headers.get('authorization') === `Bearer ${session?.access_token}`;
  if (answer.status !== 401 || !session || !isOurs) return answer;
  const { data } = await cloudClient.auth.refreshSession();
  if (data.session?.user.id !== session.user.id) return answer;
  headers.set('authorization', `Bearer ${data.session.access_token}`);
  return fetch(input, { ...init, headers });
}
