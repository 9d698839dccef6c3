/*
 * Runs the icon and save requests against a made-up runtime and a program runner that only prints
 * a given text, so no search and no dialog of the system takes place. Files are really written,
 * though, into a new temporary folder. Both tables go through `open`, which builds a fresh set of
 * handlers for each case.
 */
import { mkdtempSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import type { ShellWindow } from '../runtime/desktopRuntime';
import { createSystemHandlers } from './system-handlers';

const caller = {} as ShellWindow;

/**
 * Creates the handlers over a system with these applications, where the user saves files at
 * `chooseSavePath`.
 */
function open({ platform = 'darwin' as NodeJS.Platform, stdout = '', chooseSavePath = vi.fn() }) {
  const runtime = {
    application: { platform },
    clipboard: { writeText: vi.fn() },
    dialogs: { chooseSavePath },
    readFileIcon: async (path: string) => `icon of ${path}`,
  };
  return createSystemHandlers({ runtime, openExternalSafely: vi.fn() }, async () => ({ stdout }));
}

// The first case needs the scheme in small letters and takes the first of two paths. The third and
// fourth get a path from the search and still expect null, so the scheme itself must be turned
// down before its result counts.
test.each<[NodeJS.Platform, string, string, string | null]>([
  [
    'darwin',
    'NOTION',
    '/Applications/Notion.app\n/Old/Notion.app',
    'icon of /Applications/Notion.app',
  ],
  ['darwin', 'vscode', '', null],
  ['darwin', 'Notion" || kMDItemKind == "*', '/Applications/Mail.app', null],
  ['darwin', '__proto__', '/Applications/Mail.app', null],
  ['win32', 'notion', '/Applications/Notion.app', null],
])('on %s, links of %s', async (platform, scheme, stdout, icon) => {
  expect(await open({ platform, stdout })['get-app-icon'](caller, scheme)).toBe(icon);
});

test.each([
  ['backup.json', { name: 'JSON', extensions: ['json'] }],
  ['export.md', { name: 'MD', extensions: ['md'] }],
])('%s is saved where the user says', async (filename, filter) => {
  const chooseSavePath = vi.fn();
  const { 'save-file': save } = open({ chooseSavePath });
  const folder = mkdtempSync(join(tmpdir(), 'tavrin-'));

  // Null is the answer of a dialog that was closed without a choice.
  chooseSavePath.mockResolvedValueOnce(null);
  expect(await save(caller, { filename, content: 'tea' })).toEqual({
    success: false,
    canceled: true,
  });
  expect(chooseSavePath).toHaveBeenCalledWith({ defaultPath: filename, filters: [filter] });

  const filePath = join(folder, filename);
  chooseSavePath.mockResolvedValueOnce(filePath);
  expect(await save(caller, { filename, content: 'tea' })).toEqual({ success: true, filePath });
  expect(readFileSync(filePath, 'utf8')).toBe('tea');

  vi.spyOn(console, 'error').mockImplementation(() => {});
  // The folder `gone` doesn't exist, so the write fails with ENOENT. The handler must answer with
  // that error instead of rejecting.
  chooseSavePath.mockResolvedValueOnce(join(folder, 'gone', filename));
  const failed = await save(caller, { filename, content: 'tea' });
  expect(failed).toMatchObject({ success: false, error: expect.stringContaining('ENOENT') });
});
