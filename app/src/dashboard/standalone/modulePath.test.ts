/*
 * Checks the mapping between modules and addresses in both directions, including short names such
 * as `/clock` for `focus-clock`.
 */
import { expect, test } from 'vitest';
import { modulePath, readModulePath } from './modulePath';

test('a module is found at its own address', () => {
  expect(modulePath('focus-clock')).toBe('/clock');
  expect(modulePath('board')).toBe('/board');
});

// A trailing slash, `.html`, the `/embed` prefix and one card id after `/board` are all accepted.
test.each([
  ['/brain-dump', 'brain-dump', false],
  ['/clock/', 'focus-clock', false],
  ['/board/1790000000000', 'board', false],
  ['/embed/radar', 'hormone-radar', true],
  ['/embed/menu.html/', 'energy-menu', true],
])('%s is the address of a module', (path, feature, embedded) => {
  expect(readModulePath(path)).toEqual({ feature, embedded });
});

test.each(['/', '/index.html', '/login', '/embed', '/embed/notes', '/clock/x', '/board/1/2'])(
  '%s is not the address of a module',
  (path) => expect(readModulePath(path)).toBeNull(),
);
