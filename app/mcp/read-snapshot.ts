import { readFile, stat } from 'node:fs/promises';
import { isRecord } from '../src/utils/isRecord';
import type { Snapshot } from './tavrin-query';

/** Reads the file again only when the desktop application has put another one in its place. */
export function createSnapshotReader(file: string) {
  let known: { mark: string; snapshot: Snapshot } | null = null;

  return async (): Promise<Snapshot> => {
    try {
      const { ino, mtimeMs, size } = await stat(file);
      const mark = [ino, mtimeMs, size].join();
      if (known?.mark !== mark) {
        known = { mark, snapshot: toSnapshot(JSON.parse(await readFile(file, 'utf8'))) };
      }
      return known.snapshot;
    } catch (error) {
      const { code } = error as NodeJS.ErrnoException;
      throw new Error(code === 'ENOENT' ? 'snapshot_missing' : 'snapshot_unreadable');
    }
  };
}

const toSnapshot = (stored: unknown): Snapshot => {
  const snapshot = isRecord(stored) ? stored : {};
  return { ...snapshot, data: isRecord(snapshot.data) ? snapshot.data : {} };
};
