/*
 * Tests the native helpers with a played program in a temporary folder, so nothing has to be
 * compiled. The application counts as packaged, which makes getNativeFile look below that folder.
 * The tests overwrite the program or its stored answer to make it fail. Since processes start and
 * end in their own time, their effects are polled for.
 */
import { existsSync, mkdtempSync, readFileSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { playNatives } from '../runtime/chromium/playedNatives';
import type { Display } from '../runtime/desktopRuntime';
import { createMacHaptics } from './mac-haptics';
import { createMacIslandWindow } from './mac-island-window';
import { getNativeFile } from './native-files';

const bounds = { x: 0, y: 0, width: 1440, height: 900 };
const NOTCHED = { id: 3, bounds, workArea: bounds, notch: { width: 186, height: 38 } };

/**
 * Every test gets its own folder and log, and its helper is disposed of at the end.
 */
function openApp({ platform = 'darwin' as NodeJS.Platform } = {}) {
  const folder = mkdtempSync(join(tmpdir(), 'natives-'));
  const app = { platform, isPackaged: true, arch: 'arm64', resources: folder, caches: folder };
  const displays: Display[] = [NOTCHED];
  const { ticks } = playNatives(app, {
    displays: { list: () => displays, pointer: () => bounds, onChange: () => () => {} },
    findWindow: () => undefined,
  });
  const logger = vi.fn();
  const haptics = createMacHaptics({ app, sourcePath: 'haptic-feedback.swift', logger });
  onTestFinished(haptics.dispose);
  return { app, haptics, logger, ticks, program: getNativeFile(app, 'haptic-feedback') };
}

test('the trackpad ticks at once, but not twice within a moment', async () => {
  const { haptics, ticks } = openApp();
  const clock = vi.spyOn(performance, 'now');
  // Two calls at once have to share a single start.
  await Promise.all([haptics.prepare(), haptics.prepare()]);
  // The pause is 60 ms, counted from the last real tick. The call at 5 ticks, the one at 35 is
  // only 30 later and is dropped, and the one at 75 is 70 later and ticks again, which makes two.
  for (const time of [5, 35, 75]) {
    clock.mockReturnValueOnce(time);
    haptics.selection();
  }
  await expect.poll(ticks).toBe(2);
});

test('the sizes of the notches are known while the helper answers', async () => {
  const { haptics, program, logger } = openApp();
  const layouts = [{ id: 3, notchWidth: 186, notchHeight: 38 }];
  expect(await haptics.displayLayouts()).toEqual(layouts);
  // This isn't JSON, so the answer is an empty list, and nothing is logged.
  writeFileSync(`${program}.displays`, 'no answer');
  expect(await haptics.displayLayouts()).toEqual([]);
  expect(logger).not.toHaveBeenCalled();
  writeFileSync(`${program}.displays`, JSON.stringify(layouts));
  haptics.dispose();
  // The stored answer is valid again, but after dispose no helper is started or asked.
  expect(await haptics.displayLayouts()).toEqual([]);
});

test('a helper that has ended is started again, and the log says if it can’t start', async () => {
  const { haptics, program, logger } = openApp();
  // With an argument, the script answers like a request for the displays. Without one, it notes
  // its start and ends at once, so the next request has to start it again.
  writeFileSync(program, '#!/bin/sh\n[ "$1" ] && echo [1] || echo start >> "$0.log"\n');
  await haptics.prepare();
  const countStarts = async () => {
    await haptics.displayLayouts();
    // Each start adds the word and a line break, six characters, so 12 characters mean two starts.
    return existsSync(`${program}.log`) ? readFileSync(`${program}.log`, 'utf8').length / 6 : 0;
  };
  await expect.poll(countStarts).toBeGreaterThan(1);

  // The file exists, but its interpreter doesn't, and so starting it fails with ENOENT.
  writeFileSync(program, '#!/nowhere\n');
  // The helper that still ran may take a moment to end, and only then a new one is tried.
  const countWarnings = async () => {
    expect(await haptics.displayLayouts()).toEqual([]);
    return logger.mock.calls.length;
  };
  await expect.poll(countWarnings).toBe(1);
  // One more failed attempt must not add a second warning.
  await haptics.displayLayouts();
  expect(logger.mock.calls).toEqual([
    ['warn', 'Native haptic feedback unavailable', { message: expect.stringContaining('ENOENT') }],
  ]);
});

test.each([
  ['elsewhere than on macOS', 'win32', []],
  [
    'where the module is of no use',
    'darwin',
    [['warn', 'Native island window placement unavailable', { message: 'wrong architecture' }]],
  ],
] as const)('%s, the dock has to place its windows itself', async (_where, platform, warnings) => {
  const { app, logger } = openApp({ platform });
  // On win32 this is never reached, which is why that row expects no warning.
  const loadModule = () => {
    throw new Error('wrong architecture');
  };
  const options = { app: { ...app, loadModule }, sourcePath: 'island-window.m', logger };
  expect(await createMacIslandWindow(options)).toBeNull();
  expect(logger.mock.calls).toEqual(warnings);
});
