/*
 * Checks what happens to the titles of links when a write fails. If storage is full, they are
 * given up for the new text, and both this window and others hear of it. After any other failure
 * they stay, and the writer gets the error.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { fillStorage } from '../../../tests/page/fillStorage';
import { openSecondWindow } from '../../../tests/page/secondWindow';
import { restoreBackup } from './backup';
import { quietStorage } from './quietStorage';
import { listenToStorage, writeText } from './storedText';

const LINKS = 'nefo-link-metadata';
const LONG = 'x'.repeat(10_000);

test.each<[string, () => unknown]>([
  ['a text', () => writeText('nefo-tasks', LONG)],
  ['a note for other windows', () => quietStorage.setItem('nefo-tasks', LONG)],
  [
    'a backup',
    () => restoreBackup(JSON.stringify({ 'nefo-tasks': [LONG] }), 'merge', (backup) => backup),
  ],
])('%s that finds no room takes the place of the titles of links', async (_what, write) => {
  const heard: unknown[] = [];
  onTestFinished(listenToStorage((key) => heard.push(key)));
  openSecondWindow().addEventListener('storage', ({ key }) => heard.push(`there: ${key}`));
  // Stored before the rest is filled up. With twice the length of LONG, its removal leaves enough
  // room for the new text.
  localStorage.setItem(LINKS, JSON.stringify({ 'https://a.example/': { icon: LONG + LONG } }));
  fillStorage();
  await write();
  // The backup stores the text inside a list, so only a part of what is stored can be compared.
  expect(localStorage.getItem('nefo-tasks')).toContain(LONG);
  expect(localStorage.getItem(LINKS)).toBeNull();
  expect(heard).toContain(LINKS);
  // The browser tells other windows a little later, so this has to wait.
  await expect.poll(() => heard).toContain(`there: ${LINKS}`);
});

test('the titles of links stay when storing fails for another reason', () => {
  localStorage.setItem(LINKS, '{}');
  // Its name differs from that of the error for full storage, so nothing may be removed to make
  // room.
  const refusal = new DOMException('No storage for this page', 'SecurityError');
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw refusal;
  });
  onTestFinished(() => void vi.restoreAllMocks());
  expect(() => writeText('nefo-tasks', '[]')).toThrow(refusal);
  expect(localStorage.getItem(LINKS)).toBe('{}');
});
