import { isRecord } from '../../utils/isRecord';
import type { SyncContext } from '../known/syncTypes';
import { cutLongPatch, type PatchPart, toPatchRequest } from './cutPatch';

type Sender = Pick<SyncContext, 'sendSyncRequest' | 'withSyncRetry' | 'hashText'>;
type RequestAnswer = Awaited<ReturnType<SyncContext['sendSyncRequest']>>;
type Answer = { version: string; error?: undefined } | { version?: undefined; error: unknown };

/** Returns the cloud's new version. After a failure, the cloud keeps the parts that have arrived. */
export async function sendParts(
  context: Sender,
  parts: readonly PatchPart[],
  seen: string,
  /** Called after each part but the last. */
  onPart: (part: PatchPart, version: string, seen: string) => void,
): Promise<Answer> {
  let version = seen;
  for (const part of parts) {
    const { data, error } = await sendPart(context, part, version);
    if (error || !isRecord(data) || !data.updated_at) {
      return { error: error ?? data };
    }
    const next = String(data.updated_at);
    if (part !== parts.at(-1)) onPart(part, next, version);
    version = next;
  }
  return { version };
}

/**
 * Long lists that take the place of the cloud's are cut once more. The cloud holds the pieces until it has
 * all of them, and other devices get the old lists until then.
 */
async function sendPart(context: Sender, part: PatchPart, seen: string): Promise<RequestAnswer> {
  const { whole } = part;
  const isLong = (key: keyof typeof whole) => Array.isArray(whole[key]) && whole[key].length > 0;
  const pieces = await cutLongPatch(whole, (key) => (isLong(key) ? new Map() : null));
  const held = new Map<string | null, unknown>();
  for (const piece of pieces.length > 1 ? pieces : []) {
    const { p_patch } = toPatchRequest(piece, seen);
    held.set(await context.hashText(JSON.stringify(p_patch)), p_patch);
  }
  // Pages without a secure origin have no digest to name the pieces by.
  if (!held.size || held.has(null)) {
    return call(context, 'patch_sync_data', toPatchRequest(part, seen));
  }

  const rest = toPatchRequest({ ...part, whole: {} }, seen);
  for (;;) {
    const names = [...held.keys()];
    const answer = await call(context, 'patch_held_sync_data', { ...rest, p_names: names });
    // After an interruption, the cloud has some of them already.
    const missing = isRecord(answer.data) ? answer.data.missing : undefined;
    if (!Array.isArray(missing)) return answer;
    for (const p_name of missing) {
      const { error } = await call(context, 'hold_sync_part', {
        p_name,
        p_patch: held.get(p_name),
      });
      if (error) return { data: null, error };
    }
  }
}

const call = (context: Sender, procedure: string, values: Record<string, unknown>) =>
  context.withSyncRetry(() => context.sendSyncRequest(procedure, values), { label: procedure });
