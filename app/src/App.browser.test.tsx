import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { fillStorage } from '../../tests/fillStorage';
import { App } from './App';

const composer = page.getByRole('textbox');

test('a thought that finds no room stays in the composer, and the user is told', async () => {
  localStorage.setItem('nefo-language', 'en');
  localStorage.setItem('nefo-muted', 'true');
  const today = await render(<App />);
  fillStorage();
  await composer.fill('Call the landlord');
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByText(/^Could not save on this device/)).toBeVisible();
  await today.unmount();

  await render(<App />);
  await expect.element(composer).toHaveValue('Call the landlord');
});

test('a damaged entry in the stored list keeps nobody from ticking the others', async () => {
  localStorage.setItem('nefo-tasks', '[null,{"id":1,"text":"Water the plants"}]');
  await render(<App />);
  const task = page.getByRole('checkbox', { name: 'Water the plants' });
  await task.click();
  await expect.element(task).toBeChecked();
});
