/*
 * Runs exports in a real browser and checks what the user gets: a downloaded file, a file saved by
 * the desktop shell, or a text on the clipboard. The presence of a desktopBridge on the window
 * decides between the first two.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { createFakeShell } from '../../bridge/fakeShell';
import type { Requests } from '../../bridge/requests';
import { exportData } from './exportData';

beforeEach(() => {
  vi.restoreAllMocks();
  // A bridge left over from another test would turn the browser's download into a desktop save.
  vi.unstubAllGlobals();
  vi.spyOn(window, 'alert').mockReturnValue();
});

test.each([
  ['json', 'tavrin-backup-2026-09-18.json', 'application/json', '{\n  "nefo-muted": "true"\n}'],
  ['markdown', 'tavrin-export-2026-09-18.md', 'text/markdown', expect.stringMatching(/^# Tavrin/)],
] as const)('the browser downloads %s as %s', async (format, name, type, text) => {
  localStorage.setItem('nefo-muted', 'true');
  const createUrl = vi.spyOn(URL, 'createObjectURL');
  // Keeps the browser from really downloading. The mock still records the link it was called on,
  // which carries the file name.
  const click = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockReturnValue();
  await exportData(format);
  const [file] = createUrl.mock.calls[0] as [Blob];
  expect(file.type).toBe(`${type};charset=utf-8`);
  expect(await file.text()).toEqual(text);
  expect(click.mock.contexts[0]).toMatchObject({ download: name });
  expect(alert).toHaveBeenCalledWith(expect.stringContaining(name));
});

// A cancelled save must stay silent, and an empty error text must still give a readable message.
test.each<[string, ReturnType<Requests['save-file']>, string[]]>([
  ['saved', { success: true, filePath: '/ada/a.md' }, ['Markdown export saved: /ada/a.md']],
  ['cancelled', { success: false, canceled: true }, []],
  ['failed', { success: false, error: '' }, ['Export failed: Unknown error']],
])('the desktop tells of a %s export', async (_outcome, answer, messages) => {
  vi.stubGlobal('desktopBridge', createFakeShell({ 'save-file': () => answer }).bridge);
  await exportData('markdown');
  expect(vi.mocked(alert).mock.calls.flat()).toEqual(messages);
});

test('only the document can be copied', async () => {
  const shell = createFakeShell();
  vi.stubGlobal('desktopBridge', shell.bridge);
  expect(await exportData('markdown', 'clipboard')).toBe(true);
  expect(alert).not.toHaveBeenCalled();
  // The refusal is thrown and caught inside exportData, so the caller sees undefined and the user
  // one alert. The calls of the shell below prove that no JSON was copied.
  expect(await exportData('json', 'clipboard')).toBeUndefined();
  expect(alert).toHaveBeenCalledOnce();
  expect(shell.calls).toEqual([
    ['clipboard:write-text', { text: expect.stringMatching(/^# Tavrin Export\n/) }],
  ]);
});
