/*
 * Checks which addresses count as the application's own when its pages come from files, as no page
 * server is given.
 */
import { expect, test } from 'vitest';
import type { Application, Folders } from '../runtime/desktopRuntime';
import { createShellPages } from './shell-pages';

const { isOwnAddress, getPageAddress } = createShellPages(
  {} as Application,
  {
    pages: '/c:/My app/dist',
    application: '/c:/My app',
  } as Folders,
);

// A place ends in a slash, so `dist-2` does not pass for `dist`, and `..` is resolved before the
// comparison.
test.each([
  [getPageAddress('widget.html', { type: 'focus' }), true],
  // The browser writes the drive with a capital letter.
  ['file:///C:/My%20app/dist/index.html', true],
  ['file:///C:/My%20app/dist/../notes.html', false],
  ['file:///C:/My%20app/dist-2/index.html', false],
  ['https://a.example/C:/My%20app/dist/index.html', false],
  ['', false],
])('%s belongs to the application: %s', (address, isOwn) => {
  expect(isOwnAddress(address)).toBe(isOwn);
});
