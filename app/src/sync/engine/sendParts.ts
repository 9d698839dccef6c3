import { isRecord } from '../../utils/isRecord';
import { type PatchPart, toPatchRequest } from './cutPatch';
import type { SyncContext } from './syncEngine';

type Answer = { version: string; error?: undefined } | { version?: undefined; error: unknown };

/** Answers the version that the cloud has then. What has arrived before a failure stays there. */
export async function sendParts(
  context: Pick<SyncContext, 'sendSyncRequest' | 'withSyncRetry'>,
  parts: readonly PatchPart[],
  seen: string,
  /** More is to follow. */
  onPart: (part: PatchPart, version: string, seen: string) => void,
): Promise<Answer> {
  let version = seen;
  for (const part of parts) {
    const { data, error } = await context.withSyncRetry(
      () => context.sendSyncRequest('patch_sync_data', toPatchRequest(part, version)),
      { label: 'patch_sync_data' },
    );
    if (error || !isRecord(data) || !data.updated_at) {
      return { error: error ?? data };
    }
    const next = String(data.updated_at);
    if (part !== parts.at(-1)) onPart(part, next, version);
    version = next;
  }
  return { version };
}
