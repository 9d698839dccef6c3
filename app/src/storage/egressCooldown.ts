import { isRecord } from '../utils/isRecord';
import { type QuietStorage, quietStorage } from './quietStorage';
import { parseOr } from './storedText';

const DEFAULT_SECONDS = 60;

/** What a caller gets in place of an answer while the account may transfer nothing. */
type EgressCooldownError = { code: 'EGRESS_LIMIT'; status: 429; message: string; hint: string };

/** The answer to give while the account may transfer nothing, or null when it may. */
export function readEgressCooldown(
  scope: string | null | undefined,
  storage: QuietStorage = quietStorage,
  now = Date.now(),
): EgressCooldownError | null {
  const key = getKey(scope);
  const text = scope ? storage.getItem(key) : null;
  const cooldown = parseOr<unknown>(text, undefined);
  if (cooldown === undefined) return null;
  const { until, seconds, message } = isRecord(cooldown) ? cooldown : {};
  const left = Number(until) - now;
  // If more is left than the backend asked for, the clock has been set back since.
  if (!(left > 0 && left <= Number(seconds) * 1000)) {
    storage.removeItem(key);
    return null;
  }
  return {
    code: 'EGRESS_LIMIT',
    status: 429,
    message: String(message || 'Account transfer budget reached'),
    hint: String(Math.ceil(left / 1000)),
  };
}

/**
 * Notes how long the backend refuses transfers, so that no window asks again too soon. Other errors change nothing.
 */
export function rememberEgressCooldown(
  scope: string | null | undefined,
  error: unknown,
  storage: QuietStorage = quietStorage,
  now = Date.now(),
) {
  const { code, status, message, retryAfter, hint } = (error ?? {}) as Record<string, unknown>;
  if (!scope || (code !== 'EGRESS_LIMIT' && status !== 429)) return;
  const given = Number(retryAfter ?? hint);
  const seconds = given > 0 && Number.isFinite(given) ? given : DEFAULT_SECONDS;
  try {
    storage.setItem(
      getKey(scope),
      JSON.stringify({ until: now + seconds * 1000, seconds, message }),
    );
  } catch {
    // Without room for the note, the next call is refused by the backend again.
  }
}

const getKey = (scope: string | null | undefined) => `tavrin-egress-cooldown:${scope}`;
