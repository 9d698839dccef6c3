import type { User } from '@supabase/supabase-js';
import { useMemo, useSyncExternalStore } from 'react';
import { listenToSession, readSession } from '../../services/storedSession';

/**
 * Who is signed in, as the stored session says. The client's own news also tell of other tabs' sessions,
 * and offline it takes a session whose token has expired for none.
 */
export function useSessionUser(): User | null {
  // As text, for a renewed session is no other user.
  const text = useSyncExternalStore(listenToSession, readUserText);
  return useMemo(() => JSON.parse(text), [text]);
}

const readUserText = () => JSON.stringify(readSession()?.user ?? null);
