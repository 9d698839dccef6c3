/*
 * Covers what a patch contains, when two stored texts count as equal, and which errors allow
 * another try. The patch cases pass their texts in `values`, so nothing is read from storage.
 */
import { expect, test } from 'vitest';
import { isRetryableSyncError } from '../engine/isRetryableSyncError';
import { buildSyncPatch, isSameStoredValue } from './buildSyncPatch';

/**
 * The layout is cut off on purpose. Keys that are not listed here count as removed.
 */
const values = {
  'nefo-tasks': '[{"id":1}]',
  'nefo-pasteboard': '[{"id":1,"content":"Tea","updatedAt":5}]',
  'nefo-active-scheme-name': 'null',
  'nefo-layout': '[{',
  'nefo-sync-meta': '{"nefo-tasks":5}',
};
/**
 * Each patch carries the meta, though no case asks for it.
 */
const meta = { 'nefo-sync-meta': { 'nefo-tasks': 5 } };

test.each<[string, string[], ReadonlySet<string> | undefined, object]>([
  ['what changed, and when', ['nefo-tasks'], undefined, { 'nefo-tasks': [{ id: 1 }] }],
  ['a removed key as null', ['nefo-cycle'], undefined, { 'nefo-cycle': null }],
  [
    'only the keys that were removed here',
    ['nefo-cycle', 'nefo-xp-multiplier'],
    new Set(['nefo-cycle']),
    { 'nefo-cycle': null },
  ],
  ['an empty choice', ['nefo-active-scheme-name'], undefined, { 'nefo-active-scheme-name': null }],
  [
    'neither damage nor what is no business of the cloud',
    ['nefo-layout', 'nefo-sync-owner'],
    undefined,
    {},
  ],
  [
    'cards with their stamps',
    ['nefo-pasteboard'],
    undefined,
    {
      'nefo-pasteboard': [
        expect.objectContaining({ _boardSync: expect.objectContaining({ revision: 5 }) }),
      ],
    },
  ],
])('a patch holds %s', (_part, keys, deletedKeys, patch) => {
  expect(buildSyncPatch(keys, { deletedKeys, values })).toEqual({ ...patch, ...meta });
});

// The order of members is ignored, that of a list is not. Damaged texts are equal only if
// identical, and a missing text differs from a stored null.
test.each<[string | null, string | null, boolean]>([
  ['{"a":1,"b":[{"c":1,"d":2}]}', '{"b":[{"d":2,"c":1}],"a":1}', true],
  ['[1,2]', '[2,1]', false],
  ['{', '{', true],
  ['{', '{}', false],
  [null, 'null', false],
])('%s and %s are the same: %s', (left, right, isSame) => {
  expect(isSameStoredValue(left, right)).toBe(isSame);
});

// A specific code outweighs the status: 429 alone may be repeated, but not with EGRESS_LIMIT. A
// 404 likewise outweighs a message that sounds like a network failure.
test.each<[unknown, boolean]>([
  [null, false],
  [{ status: 429 }, true],
  [{ status: 429, code: 'EGRESS_LIMIT' }, false],
  [{ status: 409, code: 'SYNC_REJECTED' }, false],
  [{ status: 503 }, true],
  [{ status: 404, message: 'network' }, false],
  [{ status: 0, message: 'Request timed out' }, true],
  [new TypeError('Failed to fetch'), true],
  [{ code: 'PGRST301: JWT expired', message: 'connection' }, false],
  [new Error('Sync cancelled'), false],
])('after %j the same call may succeed: %s', (error, isRetryable) => {
  expect(isRetryableSyncError(error)).toBe(isRetryable);
});
