/*
 * Writes snapshots to a real temporary file and reads them back, both through the status and
 * through the reader that assistants use. Reads of the page and the timer are faked, so a test
 * decides when a page answers, fails or runs out of time. What counts throughout is the file: it
 * keeps its last good content, and its text must be exactly what the reader expects.
 */
import { mkdtempSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { createSnapshotReader } from '../../mcp/read-snapshot';
import type { Clock } from '../runtime/desktopRuntime';
import { createDataSnapshot } from './data-snapshot';

function open() {
  const folder = mkdtempSync(join(tmpdir(), 'tavrin-snapshot-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  vi.spyOn(console, 'warn').mockReturnValue();
  const file = join(folder, 'snapshot.json');
  const readItems = vi.fn(async (): Promise<Record<string, unknown>> => ({ 'nefo-tasks': [1] }));
  let ring = () => {};
  const clock = {
    now: Date.now,
    // Keeps only the newest timer, and cancelling does nothing. `letTimePass` therefore rings for
    // the read that began last.
    after(_milliseconds: number, run: () => void) {
      ring = run;
      return () => {};
    },
  } as Clock;
  const snapshot = createDataSnapshot({ file, version: '1.2.3', clock, readItems });
  return { ...snapshot, file, readItems, letTimePass: () => ring() };
}

test('the last good copy stays until the pages can be read again', async () => {
  const { writeTavrinDataSnapshot: write, getTavrinSnapshotStatus, ...given } = open();
  const { file, readItems, letTimePass } = given;
  expect(getTavrinSnapshotStatus()).toEqual({ ok: false, code: 'snapshot_missing', path: file });
  await expect(write()).resolves.toMatchObject({ success: true, path: file });
  // The mask drops the bits for the kind of file. What remains lets only the owner read and write.
  expect(statSync(file).mode & 0o777).toBe(0o600);
  const text = readFileSync(file, 'utf8');
  expect(JSON.parse(text)).toMatchObject({
    app: 'Tavrin',
    version: '1.2.3',
    exportedAt: '2026-09-18T08:24:00.000Z',
    readonly: true,
    data: { 'nefo-tasks': [1] },
  });

  // The page never answers this read, and the next write waits for it.
  readItems.mockReturnValueOnce(new Promise(() => {}));
  const hanging = write();
  const next = write();
  // A write begins only after the one before has settled, so its timer doesn't exist yet when
  // `write` returns. Ringing before the second read would reach the timer of the first, finished
  // write.
  await expect.poll(() => readItems.mock.calls.length).toBe(2);
  // This must be set before time passes, since the waiting write starts its read as soon as the
  // hanging one is given up.
  readItems.mockRejectedValueOnce(new Error('app_not_ready'));
  letTimePass();
  await expect(hanging).resolves.toEqual({ success: false, path: file, snapshot: null });
  await expect(next).resolves.toMatchObject({ success: false });
  expect(readFileSync(file, 'utf8')).toBe(text);
});

// The text `null` is valid JSON without any fields, so it counts as readable with no keys. Only a
// text that can't be parsed is reported as a failure.
test.each([
  ['null', { ok: true, code: 'ok', keyCount: 0, exportedAt: null, readonly: false }],
  ['{"data":{"a":1},"readonly":true}', { ok: true, code: 'ok', keyCount: 1, readonly: true }],
  ['{"data":', { ok: false, code: 'snapshot_invalid_json' }],
])('a file with %s is described', (text, status) => {
  const { file, getTavrinSnapshotStatus } = open();
  writeFileSync(file, text);
  expect(getTavrinSnapshotStatus()).toMatchObject({ ...status, path: file });
});

test('an assistant reads the newest snapshot, of which only changed lists are parsed again', async () => {
  const { writeTavrinDataSnapshot, file, readItems } = open();
  const read = createSnapshotReader(file);
  await expect(read()).rejects.toThrow('snapshot_missing');
  // Hands over new objects each time, so an unchanged list can't be recognized by being the same
  // object.
  const write = async (data: Record<string, unknown>) => {
    readItems.mockResolvedValueOnce(structuredClone(data));
    await writeTavrinDataSnapshot();
    return read();
  };
  // Looks like the end of a list, the next key and the end of the file. The reader must not take
  // it for the real structure.
  const text = '茶\n    "nefo-cycle": ]\n  }\n}';
  const data = {
    'nefo-tasks': [{ id: 1, text }],
    'nefo-cycle': null,
    'nefo-pasteboard': [],
    a: text,
  };
  const first = await write(data);
  const written = readFileSync(file, 'utf8');
  // The file is put together from separately kept pieces, yet it must equal the text that
  // `JSON.stringify` makes of the whole.
  expect(written).toBe(JSON.stringify({ ...JSON.parse(written), data }, null, 2));
  expect(first).toEqual(JSON.parse(written));
  const picture = `data:image/svg+xml;base64,${'A+/='.repeat(200)}`;
  const cards = (source: string) => [
    { id: 2, content: source },
    { content: `![](${source})\nTea` },
  ];
  const second = await write({ ...data, 'nefo-pasteboard': cards(picture) });
  // Embedded pictures are shortened, both as a whole value and within a longer text, where the
  // rest stays.
  expect(second.data).toEqual({ ...data, 'nefo-pasteboard': cards('data:,picture') });
  // The same object as before, not merely an equal one, shows that this list wasn't parsed again.
  expect(second.data['nefo-tasks']).toBe(first.data['nefo-tasks']);

  expect(await write({})).toMatchObject({ app: 'Tavrin', data: {} });
  writeFileSync(file, 'null');
  expect(await read()).toEqual({ data: {} });
  writeFileSync(file, '{"data":{"nefo-tasks":');
  await expect(read()).rejects.toThrow('snapshot_unreadable');
});
