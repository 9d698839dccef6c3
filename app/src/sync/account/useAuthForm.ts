import { useState } from 'react';
import { isRemembered } from '../../services/storedSession';
import type { AuthProblem } from './authErrors';

/** The code is asked for in `otp` and in `confirmEmail`, where it also confirms the address. */
export type AuthStep = 'login' | 'otp' | 'confirmEmail' | 'active' | 'resetPassword';

/** The state of the sign-in form, shared by all screens that show it. */
export function useAuthForm() {
  const [loading, setLoading] = useState(false);
  const [email, setEmail] = useState('');
  const [password, setPassword] = useState('');
  const [otp, setOtp] = useState('');
  const [authMode, setAuthMode] = useState<'password' | 'otp'>('password');
  const [isRegistering, setIsRegistering] = useState(false);
  const [error, setError] = useState<AuthProblem | null>(null);
  const [successMsg, setSuccessMsg] = useState<string | null>(null);
  const [step, setStep] = useState<AuthStep>('login');
  const [rememberMe, setRememberMe] = useState(isRemembered);
  return {
    loading,
    setLoading,
    email,
    setEmail,
    password,
    setPassword,
    otp,
    setOtp,
    authMode,
    setAuthMode,
    isRegistering,
    setIsRegistering,
    error,
    setError,
    successMsg,
    setSuccessMsg,
    step,
    setStep,
    rememberMe,
    setRememberMe,
  };
}
