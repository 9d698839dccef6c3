import { expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { ImportButton } from './dialog/ImportButton';

const playSound = Object.assign(() => undefined, { stopAll() {} });

test.each([
  ['at once where nothing is written yet', '[]', null, 'true'],
  ['beside what is here', '[{"id":1}]', 'Merge Data', 'true'],
  ['in the place of everything', '[{"id":1}]', 'Replace Local Data', null],
])('a backup comes in %s', async (_way, tasks, choice, muted) => {
  const stay = (event: NavigateEvent) => event.preventDefault();
  navigation.addEventListener('navigate', stay);
  onTestFinished(() => navigation.removeEventListener('navigate', stay));
  Object.assign(localStorage, { 'nefo-tasks': tasks, 'nefo-muted': 'true' });

  await render(<ImportButton playSound={playSound} />);
  const file = new File(['{"nefo-tasks":[{"id":2}]}'], 'tavrin-backup.json');
  await userEvent.upload(page.getByLabelText('Import').last(), file);
  if (choice) await page.getByRole('button', { name: choice }).click();
  await expect.poll(() => localStorage.getItem('nefo-import-success')).toBe('true');
  expect(localStorage.getItem('nefo-tasks')).toBe('[{"id":2}]');
  expect(localStorage.getItem('nefo-muted')).toBe(muted);
});
