/*
 * Turns form input and failures of the auth client into keys of the dictionaries, so that the
 * caller translates the reason at the moment of showing it. The three validators share one helper
 * that tells an empty input from a wrong one. Failures go through an ordered table first, and only
 * what fits no entry is judged by its HTTP status. In both cases null means that there is nothing
 * to report.
 */
import type { EN_MESSAGES } from '../../content/en';

type Key = keyof typeof EN_MESSAGES.data.sync.errors;

/** The key of a text in the dictionaries. */
export type AuthProblem =
  `data.sync.errors.${Key}` | 'authPage.passwordMismatch' | 'authPage.resetLinkRequired';

type Input = string | null | undefined;

export const validateEmail = (email: Input) =>
  check(email, /^[^\s@]+@[^\s@]+\.[^\s@]+$/, 'emailRequired', 'invalidEmail');

/**
 * The `s` flag lets the dot match line breaks as well. Without it, `a\nb c d` would be refused as
 * too short, although it has 7 characters.
 */
export const validatePassword = (password: Input) =>
  check(password, /^.{6,}$/s, 'passwordRequired', 'passwordTooShort');

export const validateOtp = (code: Input) => check(code, /^\d{8}$/, 'otpRequired', 'otpInvalid');

/** Finds the text that explains a failure of the backend's client to the user. */
export function mapAuthError(failure: unknown): AuthProblem | null {
  if (failure === null || failure === undefined) return null;
  // A thrown string can be destructured too. It has none of these fields, so it ends as `generic`.
  const { message = '', code, name, status } = failure as Record<string, unknown>;
  const [key] = FAILURES.find(
    ([, words, codes]) =>
      words.test(String(message)) || codes.includes(String(code)) || codes.includes(String(name)),
  ) ?? [mapStatus(Number(status))];
  return `data.sync.errors.${key}`;
}

/** The first entry that fits is used. */
const FAILURES: [Key, RegExp, string[]][] = [
  [
    'invalidCredentials',
    /invalid login credentials|invalid credentials|invalid_grant|authentication failed/i,
    ['invalid_credentials', 'invalid_grant'],
  ],
  ['userExists', /user already registered|user_already_exists/i, []],
  ['otpExpired', /otp expired/i, ['otp_expired']],
  ['invalidFormat', /invalid format/i, []],
  [
    'rateLimit',
    /too many requests|rate limit/i,
    ['over_confirmation_rate_limit', 'over_email_send_rate_limit'],
  ],
  [
    'networkError',
    /failed to fetch|network request failed|fetch failed|load failed|request timeout/i,
    ['network_error', 'TypeError', 'AbortError'],
  ],
  [
    'serviceUnavailable',
    /database error saving new user|smtp|email provider/i,
    ['unexpected_failure'],
  ],
  [
    'emailNotConfirmed',
    /email not confirmed|email not verified/i,
    ['email_not_confirmed', 'user_not_confirmed'],
  ],
];

function mapStatus(status: number): Key {
  // Browsers word a lost connection differently, but a request without an answer always has this status.
  if (status === 0) return 'networkError';
  // A missing status arrives here as NaN, which fails both comparisons.
  return status >= 500 ? 'serviceUnavailable' : 'generic';
}

function check(input: Input, rule: RegExp, whenEmpty: Key, whenWrong: Key): AuthProblem | null {
  if (!input) return `data.sync.errors.${whenEmpty}`;
  return rule.test(input) ? null : `data.sync.errors.${whenWrong}`;
}
