/*
 * Runs the reminder link writer end to end with shell scripts in place of the Swift compiler and
 * the helper. The fake `xcrun` comes first in PATH, logs a line for each compile and copies the
 * source to the program path, so the helper script itself answers the writes. The test then checks
 * the answers, the error codes and the number of log lines.
 */
import { mkdirSync, mkdtempSync, readFileSync, utimesSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { delimiter, join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { createMacReminderURLWriter } from './reminder-url-writer';

/** Plays the helper: answers with its request, and refuses anything but a web address. */
const HELPER = `#!/bin/sh
request=$(cat)
case $request in
  *https:*) echo "$request" ;;
  *empty*) exit 1 ;;
  *) printf invalid_reminder_url >&2; exit 1 ;;
esac
`;
/** Plays the compiler of macOS: \`xcrun swiftc <source> -o <program>\`. */
const COMPILER = `#!/bin/sh
echo compiled >> "$LOG"
cp "$2" "$4" && chmod +x "$4"
`;

test('the helper is compiled once for each of its versions, and its codes are passed on', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'tavrin-link-'));
  const file = (name: string) => join(folder, name);
  mkdirSync(file('bin'));
  writeFileSync(file('bin/xcrun'), COMPILER, { mode: 0o755 });
  for (const kind of ['swift', 'plist']) writeFileSync(file(`helper.${kind}`), HELPER);
  vi.stubEnv('PATH', `${file('bin')}${delimiter}${process.env.PATH}`);
  vi.stubEnv('LOG', file('log'));
  // The log exists only after the first compile, so calling this earlier would throw.
  const countCompilations = () => readFileSync(file('log'), 'utf8').trim().split('\n').length;

  const app = { isPackaged: false, arch: 'arm64', resources: folder, caches: folder };
  const write = createMacReminderURLWriter({ app, sourcePath: file('helper.swift') });
  const request = { id: 'a', marker: 'm', url: 'https://a.example' };
  await expect(Promise.all([write(request), write(request)])).resolves.toEqual([request, request]);
  // Both writes began before the program was ready, so they waited for the same preparation.
  expect(countCompilations()).toBe(1);
  await expect(write({ ...request, url: 'file:' })).rejects.toThrow('invalid_reminder_url');
  await expect(write({ ...request, url: 'empty' })).rejects.toThrow('reminders_url_save_failed');

  const later = new Date('2100-01-01');
  // A newer plist alone is enough for another compile. The two refused writes before it added
  // none, or the count below would exceed 2.
  utimesSync(file('helper.plist'), later, later);
  await write(request);
  expect(countCompilations()).toBe(2);
});
