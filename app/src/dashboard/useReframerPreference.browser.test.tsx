/*
 * Checks which stored choice wins and how a choice made in another window or account arrives. A
 * second window writes to the same storage, so the hook hears of it through storage events.
 */
import { expect, onTestFinished, test } from 'vitest';
import { renderHook } from 'vitest-browser-react';
import { openSecondWindow } from '../../../tests/page/secondWindow';
import { useReframerPreference } from './useReframerPreference';

const SHARED = 'nefo-show-reframer';

// Each row has the stored entries and the expected choice. The account's own entry comes before
// the shared one, even when it is damaged: `{` can't be parsed and gives the default true,
// although the shared entry says false.
test.each([
  ['nothing stored', {}, true],
  ['the choice of an older version without accounts', { [SHARED]: 'false' }, false],
  ["an account's own choice", { 'nefo-sync-owner': 'mina', [`${SHARED}:mina`]: 'false' }, false],
  ["another account's choice", { 'nefo-sync-owner': 'mina', [`${SHARED}:guest`]: 'false' }, true],
  ['a damaged choice', { [`${SHARED}:guest`]: '{', [SHARED]: 'false' }, true],
])(
  'with %s the reframer is shown or hidden, and every window knows',
  async (_name, stored, isShown) => {
    Object.assign(localStorage, stored);
    const { result } = await renderHook(useReframerPreference);
    expect(result.current[0]).toBe(isShown);
    expect(localStorage.getItem(SHARED)).toBe(String(isShown));
  },
);

test('a choice from another device is adopted, and each account keeps its own', async () => {
  const elsewhere = openSecondWindow().localStorage;
  const { result } = await renderHook(useReframerPreference);
  elsewhere.setItem(SHARED, 'false');
  // Without a stored owner, the account is `guest`.
  await expect.poll(() => localStorage.getItem(`${SHARED}:guest`)).toBe('false');

  // Written before the owner, because the hook reads the account's choice as soon as it hears of
  // the new owner.
  elsewhere.setItem(`${SHARED}:mina`, 'true');
  elsewhere.setItem('nefo-sync-owner', 'mina');
  await expect.poll(() => result.current[0]).toBe(true);
  expect(localStorage.getItem(`${SHARED}:guest`)).toBe('false');
});

test('a choice elsewhere waits until the user has finished writing here', async () => {
  const { result } = await renderHook(useReframerPreference);
  const field = document.body.appendChild(document.createElement('textarea'));
  onTestFinished(() => field.remove());
  field.value = 'I never';
  field.focus();
  openSecondWindow().localStorage.setItem(SHARED, 'false');
  // The choice is stored at once; only what is shown waits for the field to lose the focus.
  await expect.poll(() => localStorage.getItem(`${SHARED}:guest`)).toBe('false');
  expect(result.current[0]).toBe(true);
  field.blur();
  await expect.poll(() => result.current[0]).toBe(false);
});
