import { readFileSync, statSync } from 'node:fs';
import { isRecord } from '../src/utils/isRecord';
import type { Snapshot } from './tavrin-query';

/** The text that the file holds for one storage key, and its value once a tool has asked for it. */
type Part = { text: Buffer; value?: unknown };

/**
 * Reads the snapshot file when the desktop application has written a new one. Of this, only the
 * storage keys are parsed that have changed and that a tool asks for: parsing everything would make
 * the assistant wait much longer.
 */
export function createSnapshotReader(file: string) {
  let known: { mark: string; snapshot: Snapshot } | null = null;
  let parts = new Map<string, Part>();

  return async (): Promise<Snapshot> => {
    try {
      const { ino, mtimeMs, size } = statSync(file);
      const mark = [ino, mtimeMs, size].join();
      if (known?.mark !== mark) known = { mark, snapshot: toSnapshot(readFileSync(file)) };
      return known.snapshot;
    } catch (error) {
      const { code } = error as NodeJS.ErrnoException;
      throw new Error(code === 'ENOENT' ? 'snapshot_missing' : UNREADABLE);
    }
  };

  function toSnapshot(text: Buffer): Snapshot {
    const start = text.indexOf(DATA);
    if (start < 0 || text.lastIndexOf(END) !== text.length - END.length) return readWhole(text);
    const former = parts;
    parts = new Map();
    const data = {};
    for (const part of splitMembers(text.subarray(start + DATA.length, -END.length))) {
      const key = part.toString('utf8', MEMBER.length, part.indexOf('": '));
      const before = former.get(key);
      const own = { text: part, value: before?.text.equals(part) ? before.value : undefined };
      parts.set(key, own);
      const get = () => (own.value ??= readMember(part));
      Object.defineProperty(data, key, { enumerable: true, get });
    }
    return { ...JSON.parse(`${text.toString('utf8', 0, start)}"data":{}}`), data };
  }
}

const UNREADABLE = 'snapshot_unreadable';

// The application starts each part of the file with one of these line breaks. Texts within JSON
// hold no line breaks, so none of them can be mistaken for a start.
const DATA = '\n  "data": {';
const MEMBER = '\n    "';
const END = '\n  }\n}';

function splitMembers(text: Buffer): Buffer[] {
  const members: Buffer[] = [];
  for (let start = text.indexOf(MEMBER); start >= 0; ) {
    const next = text.indexOf(MEMBER, start + 1);
    // A comma stands between two members.
    members.push(text.subarray(start, next < 0 ? text.length : next - 1));
    start = next;
  }
  return members;
}

function readMember(member: Buffer): unknown {
  try {
    return Object.values(readJson(`{${member}}`))[0];
  } catch {
    // The parser's own message would quote the user's text.
    throw new Error(UNREADABLE);
  }
}

function readWhole(text: Buffer): Snapshot {
  const stored = readJson(text.toString());
  const snapshot = isRecord(stored) ? stored : {};
  return { ...snapshot, data: isRecord(snapshot.data) ? snapshot.data : {} };
}

/**
 * Replaces pictures within cards by a short text. A picture is longer than all texts together, and
 * an assistant only needs to know that there is one.
 */
const readJson = (text: string) =>
  JSON.parse(text.replace(/data:image\/[^\s"'()\\]+/g, 'data:,picture'));
