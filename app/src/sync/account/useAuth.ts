/*
 * Gives components the signed-in user, the state of the form and the account's requests through
 * one React context, whose null default lets the hook notice that no provider is above it.
 */
import type { User } from '@supabase/supabase-js';
import { createContext, useContext } from 'react';
import type { useAuthActions } from './useAuthActions';
import type { useAuthForm } from './useAuthForm';

export type AuthContextValue = { user: User | null } & ReturnType<typeof useAuthForm> &
  ReturnType<typeof useAuthActions>;

export const AuthContext = createContext<AuthContextValue | null>(null);

/** The account, and the state of the form to sign in. */
export function useAuth(): AuthContextValue {
  const value = useContext(AuthContext);
  if (!value) throw new Error('useAuth must be used within an AuthProvider');
  return value;
}
