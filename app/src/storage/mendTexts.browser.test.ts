/*
 * Puts damaged texts into the browser's own storage, runs `mendTexts` over them and checks what
 * stays under the key, what is kept aside and whether later writes get through. The promise handed
 * to `mendTexts` decides when guarded texts get their turn: here it never settles, settles on
 * command, or is settled from the start.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { readBackup } from './backup';
import { mendTexts } from './mendTexts';
import { writeText } from './storedText';
import { addTombstones } from './tombstones';
import { moveToTrash } from './trash';

const read = (key: string) => localStorage.getItem(key);
const never = new Promise(() => {});
const tea = '{"id":1,"text":"Tea"}';

test('records before the damage stay, settings begin anew, and what cannot be read is in every backup', () => {
  const texts = {
    'nefo-tasks': `[${tea},{"id":2,"te`,
    'nefo-trash-bin': `[{"content":${tea}},{"con`,
    'nefo-cycle': '{"startDate":"2026-0',
    'nefo-layout': '[{"id":"timer"},{"id":"brai',
    'nefo-active-scheme-name': '"My la',
    'nefo-deleted-ids': '{"nefo-tasks":{"1":"2026-',
  };
  for (const [key, text] of Object.entries(texts)) localStorage.setItem(key, text);
  localStorage.setItem('nefo-archived-tasks', `[${tea}]`);
  localStorage.setItem('nefo-language', 'en');
  // Not awaited, because the pass over the keys runs before the first `await`: these short texts
  // are mended by the time the call returns.
  mendTexts(never);
  // As another window may write that has not heard of the mending yet.
  localStorage.setItem('nefo-tasks', texts['nefo-tasks']);
  mendTexts(never);
  // The same rest of the tasks was found twice, yet its list holds it once.
  expect(readBackup()).toEqual({
    'nefo-tasks': [{ id: 1, text: 'Tea' }],
    'nefo-trash-bin': [{ content: { id: 1, text: 'Tea' } }],
    'nefo-archived-tasks': [{ id: 1, text: 'Tea' }],
    'nefo-language': 'en',
    'nefo-sync-meta': expect.anything(),
    'nefo-damaged-nefo-tasks': ['{"id":2,"te'],
    'nefo-damaged-nefo-trash-bin': ['{"con'],
    'nefo-damaged-nefo-cycle': [texts['nefo-cycle']],
    'nefo-damaged-nefo-layout': [texts['nefo-layout']],
    'nefo-damaged-nefo-active-scheme-name': [texts['nefo-active-scheme-name']],
    'nefo-damaged-nefo-deleted-ids': [texts['nefo-deleted-ids']],
  });
  expect(moveToTrash(['cup'])).toBe(true);
  addTombstones('nefo-tasks', [1]);
  expect(read('nefo-deleted-ids')).toContain('"1"');
});

test('a long text is read in full before its first change, or once the page is at rest', async () => {
  // With over 50,000 characters and a closing bracket, this looks whole and is only guarded at
  // first. The unquoted Milk breaks it, and the third record, though complete, comes after the
  // damage and so goes with the rest.
  const long = `[${tea},{"id":2,"text":Milk},{"id":3,"text":"${'Tea '.repeat(20_000)}"}]`;
  localStorage.setItem('nefo-neuro-menu-v5', long);
  localStorage.setItem('nefo-tasks', long);
  let rest = () => {};
  const mending = mendTexts(new Promise<void>((resolve) => (rest = resolve)));
  expect([read('nefo-neuro-menu-v5'), read('nefo-tasks')]).toEqual([long, long]);
  // The guard mends first and then refuses the write, so that `[]` does not replace the record
  // that was just saved.
  expect(() => writeText('nefo-neuro-menu-v5', '[]')).toThrow('mended');
  expect(read('nefo-neuro-menu-v5')).toBe(`[${tea}]`);
  rest();
  await mending;
  expect(read('nefo-tasks')).toBe(`[${tea}]`);
  // The rest begins after the opening bracket, the first record and its comma, hence the 2.
  expect(read('nefo-damaged-nefo-tasks')).toBe(JSON.stringify([long.slice(tea.length + 2)]));
  writeText('nefo-tasks', '[]');
});

test('a damaged text stays as it is until there is room for its rest', async () => {
  onTestFinished(() => void vi.restoreAllMocks());
  vi.spyOn(console, 'warn').mockReturnValue();
  const text = '{"startDate":"2026-0';
  localStorage.setItem('nefo-cycle', text);
  const storage = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new Error('full');
  });
  // Mending fails twice in here: at once, as the text is short, and again after the promise, since
  // a failure sets the guard anew.
  await mendTexts(Promise.resolve());
  expect(() => writeText('nefo-cycle', '{}')).toThrow('full');
  expect({ ...localStorage }).toEqual({ 'nefo-cycle': text });
  storage.mockRestore();
  // The guard has outlived the failures. Now that there is room, it mends the text and refuses
  // this one write; the next goes through.
  expect(() => writeText('nefo-cycle', '{}')).toThrow('mended');
  expect(read('nefo-damaged-nefo-cycle')).toBe(JSON.stringify([text]));
  writeText('nefo-cycle', '{}');
  expect(read('nefo-cycle')).toBe('{}');
});
