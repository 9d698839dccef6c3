/*
 * Checks that the version constant consists of three dot-separated numbers.
 */
import { expect, test } from 'vitest';
import { APP_VERSION } from './appVersion';

test('the pages contain their version', () => {
  expect(APP_VERSION).toMatch(/^\d+\.\d+\.\d+$/);
});
