import type { LinkFailure } from '../../records/card/linkMetadata';

/**
 * The reason for a failed request that the user is told. Undefined if the failure has no known reason.
 */
export function getFailureReason(error: unknown): LinkFailure | undefined {
  const { status, name } = Object(error) as { status?: unknown; name?: unknown };
  if (status === 429) return 'rate_limit';
  if (status === 504 || name === 'TimeoutError') return 'timeout';
  // `fetch` throws this if there was no answer.
  return error instanceof TypeError ? 'network' : undefined;
}

/**
 * The reason that all sources share. If they failed for different reasons, none explains the missing
 * answer.
 */
export function getCommonFailureReason(
  reasons: readonly (LinkFailure | undefined)[],
): LinkFailure | undefined {
  return reasons.every((reason) => reason === reasons[0]) ? reasons[0] : undefined;
}
