import type { Session } from '@supabase/supabase-js';
import type { StorageAreaName } from '../storage/storedText';
import { listenToStorage, parseOr, readText } from '../storage/storedText';
import { hasBackend } from './hasBackend';

export const SESSION_KEY = 'tavrin-session';
export const REMEMBER_KEY = 'nefo-remember-me';

export const isRemembered = () => readText(REMEMBER_KEY) === 'true';

/** Where the session is stored: for the whole browser or only for this tab, as the user chose. */
export const getSessionArea = (): StorageAreaName => (isRemembered() ? 'local' : 'session');

/** The stored session. Its token may have expired while the device was offline. */
export const readSession = (): Pick<Session, 'access_token' | 'user'> | null =>
  hasBackend() ? parseOr(readText(SESSION_KEY, getSessionArea()), null) : null;

/** Calls `onChange` when a session begins or ends, in this window or in one that shares it. */
export function listenToSession(onChange: () => void): () => void {
  const hear = (key: string | null) => {
    if (key === null || key === SESSION_KEY || key === REMEMBER_KEY) onChange();
  };
  const stops = [listenToStorage(hear), listenToStorage(hear, 'session')];
  return () => {
    for (const stop of stops) stop();
  };
}
