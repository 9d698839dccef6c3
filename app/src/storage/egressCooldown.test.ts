/*
 * Checks how long a refusal by the backend holds an account back, with a clock and a storage
 * passed in, so that nothing waits and page storage stays untouched. Each case notes an error and
 * reads the note at chosen moments.
 */
import { expect, test } from 'vitest';
import { readEgressCooldown, rememberEgressCooldown } from './egressCooldown';

const NOW = 1e12;
const LIMIT = { code: 'EGRESS_LIMIT' };

function createStorage() {
  const texts = new Map<string, string>();
  return {
    texts,
    getItem: (key: string) => texts.get(key) ?? null,
    setItem: (key: string, text: string) => void texts.set(key, text),
    removeItem: (key: string) => void texts.delete(key),
  };
}

// A retryAfter of 0 is still a given value, so the hint of 5 is passed over, and 0 then gives way
// to the default of 60.
test.each<[string, unknown, seconds: number]>([
  ['a status', { status: 429 }, 60],
  ['a code and a time', { ...LIMIT, retryAfter: '90', hint: '5' }, 90],
  ['a hint', { ...LIMIT, hint: '5' }, 5],
  ['a hint in words', { ...LIMIT, hint: 'Wait.' }, 60],
  ['a time that is over', { ...LIMIT, retryAfter: 0, hint: '5' }, 60],
  ['a failure of another kind', { status: 503, retryAfter: 90 }, 0],
  ['nothing', null, 0],
])('%s holds the account back for as long as it says', (_case, error, seconds) => {
  const storage = createStorage();
  rememberEgressCooldown('sync:me', error, storage, NOW);
  const read = (scope: string, after: number) => readEgressCooldown(scope, storage, NOW + after);
  expect(read('sync:me', 0)?.hint).toBe(seconds ? String(seconds) : undefined);
  expect(read('me', 0)).toBeNull();
  // With 1200 ms left, 1.2 seconds are rounded up to 2.
  if (seconds)
    expect(read('sync:me', seconds * 1000 - 1200)).toMatchObject({ hint: '2', ...LIMIT });
  // Exactly at the end, 0 ms are left, which no longer counts. This read also removes the note.
  expect(read('sync:me', seconds * 1000)).toBeNull();
  expect(storage.texts.size).toBe(0);
});

test('a clock that was three hours ahead makes nobody wait longer', () => {
  const storage = createStorage();
  // The note ends 10,860,000 ms after NOW but was made for 60,000 ms, so it is dropped.
  rememberEgressCooldown('me', LIMIT, storage, NOW + 3 * 3_600_000);
  expect(readEgressCooldown('me', storage, NOW)).toBeNull();
});

test('a damaged note holds nobody back', () => {
  const storage = createStorage();
  // The last text has a valid end but no seconds, and a comparison with NaN fails.
  for (const text of ['{"until":', 'null', '{"until":"9e99"}']) {
    storage.setItem('tavrin-egress-cooldown:me', text);
    expect(readEgressCooldown('me', storage, NOW)).toBeNull();
  }
});
