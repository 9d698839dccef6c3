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
/** Short, since the user waits for the sign-out. */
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
    // Removed from both places, as the user may have changed the choice since signing in.
    writeText(key, null, 'local');
    writeText(key, null, 'session');
  },
};

/**
 * The page's only client of the backend. Its library is large, so modules that import this one must
 * load after the first screen. `hasBackend` can be asked earlier.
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

/** A client with the same functions that all fail, so that callers need no special case. */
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

/** The address for a link in an e-mail. Pages of an installed application can't be opened by links. */
export function getAuthRedirectUrl(path: string): string {
  const isWebPage = location.protocol.startsWith('http') && !getDesktopBridge();
  return new URL(path, isWebPage ? location.origin : settings.publicOrigin).href;
}

/** Forgets the session without a request to the backend. */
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
  // The client handles one such request at a time, so one without an answer would block all others.
  const limit = request === 'logout' ? SIGN_OUT_MS : REQUEST_MS;
  const answer = await fetch(input, { ...init, signal: AbortSignal.timeout(limit) });
  if (!answer.ok || !/^(signup|token|verify)$/.test(request)) return answer;
  // Without the backend's time, the client counts by this device's clock, which may be hours off.
  const { expires_at: _, ...session } = await answer.json();
  return Response.json(session, answer);
}

/** Repeats a request with a new token if the backend refuses the present one. */
async function fetchAsUser(input: RequestInfo | URL, init?: RequestInit): Promise<Response> {
  const answer = await fetch(input, init);
  const headers = new Headers(init?.headers);
  const session = readSession();
  // If another user has signed in meanwhile, the request must not be repeated with their token.
  const isOurs = headers.get('authorization') === `Bearer ${session?.access_token}`;
  if (answer.status !== 401 || !session || !isOurs) return answer;
  const { data } = await cloudClient.auth.refreshSession();
  if (data.session?.user.id !== session.user.id) return answer;
  headers.set('authorization', `Bearer ${data.session.access_token}`);
  return fetch(input, { ...init, headers });
}
