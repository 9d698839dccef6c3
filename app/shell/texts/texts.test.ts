/*
 * Pins down how the shell picks its language, fills values into messages and writes its log. The
 * first two are plain calls checked against literals. The log runs on a real temporary folder,
 * with a clock stopped at 0 so that its timestamps are known, and with the console replaced by
 * spies.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { getDesktopLocale, interpolateDesktopMessage } from './desktop-locale';
import { createDesktopLog } from './desktop-log';

test.each([
  ['en', 'zh-CN', 'zh-CN', 'en'],
  [undefined, 'zh-CN', 'en-US', 'zh-CN'],
  [undefined, '', ' EN-gb ', 'en'],
  [undefined, undefined, 'fr-FR', 'zh-CN'],
])('of %j, %j and the system’s %j the shell speaks %s', (language, asked, system, locale) => {
  expect(getDesktopLocale({ language }, asked, system)).toBe(locale);
});

test('values go into a message as they are', () => {
  // `$&` and `$'` have a meaning in the replacement text of `String.replace`, so they show whether
  // values stay literal. `{{b}}` has no value and stays in the text.
  expect(interpolateDesktopMessage('{{a}}, {{b}}, {{a}}', { a: "$&$'" })).toBe("$&$', {{b}}, $&$'");
});

test('the log has a line for each event, and a failure costs only that line', () => {
  const print = vi.spyOn(console, 'log').mockReturnValue();
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  const folder = mkdtempSync(join(tmpdir(), 'tavrin-log-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = join(folder, 'logs', 'desktop.log');
  const clock = { now: () => 0, after: vi.fn(), every: vi.fn() };
  const log = createDesktopLog(file, clock);
  log('info', 'Desktop app quitting');
  log('warn', 'Two\n  lines', {});
  // The path is a folder, so this line can't be written. The call must not throw, and the event
  // must still reach the console.
  createDesktopLog(folder, clock)('info', 'Unwritable', { a: 1 });

  expect(readFileSync(file, 'utf8')).toBe(
    '[1970-01-01T00:00:00.000Z] [INFO] Desktop app quitting\n' +
      '[1970-01-01T00:00:00.000Z] [WARN] Two lines {}\n',
  );
  expect(warn.mock.calls).toEqual([['Two\n  lines', {}]]);
  expect(print.mock.calls).toEqual([
    ['Desktop app quitting', ''],
    ['Unwritable', { a: 1 }],
  ]);
});
