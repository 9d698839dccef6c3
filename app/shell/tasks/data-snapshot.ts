import { readFileSync } from 'node:fs';
import { SNAPSHOT_KEYS } from '../../mcp/snapshot-keys';
import type { SnapshotStatus } from '../../src/bridge/mcpServers';
import { perObject } from '../../src/records/perObject';
import { isRecord } from '../../src/utils/isRecord';
import { replaceFile } from '../files/json-files';
import type { Clock } from '../runtime/desktopRuntime';
import { waitForFirst } from '../runtime/waitForFirst';

/** After this time, a page that hangs is given up, since writes wait for their snapshot. */
const LONGEST_READ_MS = 15_000;

export type DataSnapshot = {
  app: string;
  version: string;
  exportedAt: string;
  source: string;
  readonly: true;
  keys: readonly string[];
  /** The values by storage key. Null if nothing is stored. */
  data: Record<string, unknown>;
};

type SnapshotDeps = {
  file: string;
  version: string;
  clock: Clock;
  readItems: (
    keys: readonly string[],
    options: { strict: true },
  ) => Promise<Record<string, unknown>>;
};

/** Copies the user's data into a file, which other programs can read at any time. */
export function createDataSnapshot({ file, version, clock, readItems }: SnapshotDeps) {
  let last: Promise<unknown> = Promise.resolve();

  /** Never throws. If anything can't be read, the file keeps its last content. */
  async function write() {
    let data: Record<string, unknown>;
    try {
      data = await readInTime();
    } catch (error) {
      console.warn('[Tavrin API] Failed reading renderer storage snapshot:', error);
      return { success: false, path: file, snapshot: null };
    }
    const snapshot: DataSnapshot = {
      app: 'Tavrin',
      version,
      exportedAt: new Date(clock.now()).toISOString(),
      source: 'Page storage of the main window in the desktop application',
      readonly: true,
      keys: SNAPSHOT_KEYS,
      data,
    };
    try {
      replaceFile(file, toText(snapshot), { ownerOnly: true });
      return { success: true, path: file, snapshot };
    } catch (error) {
      console.error('[Tavrin API] Failed writing the snapshot:', error);
      return { success: false, path: file, snapshot: null };
    }
  }

  async function readInTime() {
    const data = await waitForFirst<Record<string, unknown> | Error>((settle) => {
      readItems(SNAPSHOT_KEYS, { strict: true }).then(settle, settle);
      return [clock.after(LONGEST_READ_MS, () => settle(new Error('app_not_ready')))];
    });
    if (data instanceof Error) throw data;
    return data;
  }

  return {
    /** Writes one snapshot after the other, or an older one could replace a newer one. */
    writeTavrinDataSnapshot(): ReturnType<typeof write> {
      const written = last.then(write);
      last = written;
      return written;
    },

    getTavrinSnapshotStatus(): SnapshotStatus {
      try {
        const stored: unknown = JSON.parse(readFileSync(file, 'utf8'));
        const { exportedAt, data, readonly } = isRecord(stored) ? stored : {};
        return {
          ok: true,
          code: 'ok',
          path: file,
          exportedAt: typeof exportedAt === 'string' ? exportedAt : null,
          keyCount: isRecord(data) ? Object.keys(data).length : 0,
          readonly: Boolean(readonly),
        };
      } catch (error) {
        return { ok: false, path: file, ...describeFailure(error) };
      }
    },
  };
}

/** Formats the snapshot as JSON, indented by two blanks. */
function toText({ data, ...about }: DataSnapshot): Buffer {
  const start = JSON.stringify({ ...about, data: {} }, null, 2).slice(0, -'}\n}'.length);
  const members = Object.entries(data).flatMap(([key, value], index) => [
    `${index ? ',' : ''}\n    "${key}": `,
    typeof value === 'object' && value ? toIndentedText(value) : JSON.stringify(value),
  ]);
  return Buffer.concat([start, ...members, '\n  }\n}'].map((part) => Buffer.from(part)));
}

/**
 * Keeps the text of each list: hardly any changes between two snapshots, and while a text is made,
 * no window gets an answer.
 */
const toIndentedText = perObject((value: object) => {
  const nested = JSON.stringify([[value]], null, 2);
  return Buffer.from(nested.slice('[\n  [\n    '.length, -'\n  ]\n]'.length));
});

function describeFailure(failure: unknown): { code: string; error?: string } {
  const { code, message } = failure as NodeJS.ErrnoException;
  if (failure instanceof SyntaxError) return { code: 'snapshot_invalid_json' };
  if (code === 'ENOENT') return { code: 'snapshot_missing' };
  const isRefused = code === 'EACCES' || code === 'EPERM';
  return {
    code: isRefused ? 'permission_denied' : 'snapshot_unreadable',
    error: message || 'snapshot_unreadable',
  };
}
