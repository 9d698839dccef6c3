/*
 * Checks where a request for a tab goes if nothing in the window handles it: to a browser window,
 * or through the desktop bridge.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { createFakeShell } from '../bridge/fakeShell';
import { openDataTab, openStorageMap } from './openDataTab';

test('a window without the storage map opens the dashboard’s', () => {
  onTestFinished(() => void vi.restoreAllMocks());
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  openStorageMap();
  expect(open).toHaveBeenCalledExactlyOnceWith(`${location.origin}/?panel=storage`);

  const shell = createFakeShell({ 'widget:open-main': () => ({ success: true }) });
  vi.stubGlobal('desktopBridge', shell.bridge);
  onTestFinished(() => void vi.unstubAllGlobals());
  openStorageMap();
  openDataTab('trash');
  expect(shell.calls).toEqual([
    ['widget:open-main', { view: 'storage-map' }],
    ['widget:open-main', { view: 'trash' }],
  ]);
  // This is still the call from before the bridge existed: with one, no browser window is opened.
  expect(open).toHaveBeenCalledOnce();
});
