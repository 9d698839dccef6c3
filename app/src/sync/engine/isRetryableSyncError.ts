import { isRecord } from '../../utils/isRecord';

/** Whether the same call may succeed in a moment. */
export function isRetryableSyncError(error: unknown): boolean {
  if (!isRecord(error) && !(error instanceof Error)) return false;
  const { code, status, statusCode, message, details, hint, error_description } = error as Record<
    string,
    unknown
  >;
  if (FINAL_CODES.test(String(code ?? ''))) return false;
  const answer = Number(status) || Number(statusCode);
  if (answer > 0 && Number.isFinite(answer)) {
    return answer === 408 || answer === 429 || answer >= 500;
  }
  const text = [message, details, hint, error_description].find(Boolean);
  return PASSING_FAILURE.test(String(text ?? ''));
}

/** With these codes, the cloud has refused a request or found nothing. Another attempt would end the same way. */
const FINAL_CODES = /^(?:EGRESS_LIMIT|SYNC_REJECTED|PGRST116)$|JWT|401|403|42501/i;
const PASSING_FAILURE = /network|fetch|timeout|timed out|temporar|connection|rate limit|too many/i;
