/*
 * Checks how a page finds out where it runs: by the bridge, the protocol, the extension's id, the
 * origin and the platform. Hosts are passed in or stubbed as globals.
 */
import { expect, test, vi } from 'vitest';
import { getDesktopBridge, isMacLikePlatform, isPackagedContext, siteRootUrl } from './pageHost';

test('only the desktop application has a bridge', () => {
  vi.stubGlobal('window', { desktopBridge: {} });
  expect(getDesktopBridge()).toBe(window.desktopBridge);
  vi.stubGlobal('window', {});
  expect(getDesktopBridge()).toBeNull();
});

test.each([
  ['a page of the web application', 'https:', null, {}, false],
  ['a page in the desktop application', 'http:', {}, {}, true],
  ['a page loaded from a file', 'file:', null, {}, true],
  ['a page of the extension', 'chrome-extension:', null, {}, true],
  ['a page that knows its extension only by id', 'https:', null, { id: 'abc' }, true],
])('%s', (_host, protocol, bridge, extension, packaged) => {
  // A bridge of null counts as given. If it were undefined, the function would look at `window`
  // instead.
  const host = { location: { protocol }, bridge, extension };
  expect(isPackagedContext(host)).toBe(packaged);
});

test('the application’s address is known even without an origin', () => {
  expect(siteRootUrl({ origin: 'https://tavrin.example' })).toBe('https://tavrin.example/');
  // Browsers report the origin of a page without one as the text 'null', not as a missing value.
  expect(siteRootUrl({ origin: 'null' })).toBe('/');
});

test.each([
  ['MacIntel', true],
  ['iPad', true],
  ['Win32', false],
  ['Linux x86_64', false],
])('%s', (platform, isMacLike) => {
  vi.stubGlobal('navigator', { platform });
  expect(isMacLikePlatform()).toBe(isMacLike);
});
