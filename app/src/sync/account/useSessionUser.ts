import type { User } from '@supabase/supabase-js';
import { useMemo, useSyncExternalStore } from 'react';
import { listenToSession, readSession } from '../../services/storedSession';

/**
 * The user of the stored session. The client's events would not do: they also tell of other tabs' sessions,
 * and offline, a session with an expired token counts as none.
 */
export function useSessionUser(): User | null {
  // Compared as text, since a renewed session holds a new object for the same user.
  const text = useSyncExternalStore(listenToSession, readUserText);
  return useMemo(() => JSON.parse(text), [text]);
}

const readUserText = () => JSON.stringify(readSession()?.user ?? null);
