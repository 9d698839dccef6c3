/*
 * Creates ids with three stubbed `crypto` globals, one for each branch, and checks their form.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { createUuid } from './createUuid';

afterEach(() => void vi.unstubAllGlobals());

// With all bytes at 0xff, byte 6 becomes 4f and byte 8 becomes bf.
test.each([
  [
    'a secure page',
    crypto,
    /^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/,
  ],
  [
    'a page without a secure connection',
    { getRandomValues: (bytes: Uint8Array) => bytes.fill(0xff) },
    /^ffffffff-ffff-4fff-bfff-ffffffffffff$/,
  ],
  ['a host without a random source', undefined, /^[0-9a-z]+-[0-9a-z]+-[0-9a-z]+$/],
])('%s creates a new id', (_host, source, form) => {
  vi.stubGlobal('crypto', source);
  expect(createUuid()).toMatch(form);
});
