/*
 * Checks that JSON text from a backup is stored as it stands, other values as JSON, and the
 * language as a bare tag.
 */
import { expect, test } from 'vitest';
import { serializeStorageValue } from './serializeStorageValue';

test.each([
  ['nefo-tasks', [{ id: 1 }], '[{"id":1}]'],
  ['nefo-tasks', '[{"id":1}]', '[{"id":1}]'],
  ['nefo-sync-time', '2026-09-18T08:24:00Z', '"2026-09-18T08:24:00Z"'],
  ['nefo-language', '"en"', 'en'],
  ['nefo-language', 7, 'zh-CN'],
])('%s from a backup: %j is stored as %s', (key, value, text) => {
  expect(serializeStorageValue(key, value)).toBe(text);
});
