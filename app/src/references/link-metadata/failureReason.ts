import type { LinkFailure } from '../../records/card/linkMetadata';

/** What a failed request says to the user; nothing for failures that say nothing. */
export function getFailureReason(error: unknown): LinkFailure | undefined {
  const { status, name } = Object(error) as { status?: unknown; name?: unknown };
  if (status === 429) return 'rate_limit';
  if (status === 504 || name === 'TimeoutError') return 'timeout';
  // What `fetch` throws when no answer came at all.
  return error instanceof TypeError ? 'network' : undefined;
}

/** Only when every source failed for the same reason does it explain why there is no answer. */
export function getCommonFailureReason(
  reasons: readonly (LinkFailure | undefined)[],
): LinkFailure | undefined {
  return reasons.every((reason) => reason === reasons[0]) ? reasons[0] : undefined;
}
