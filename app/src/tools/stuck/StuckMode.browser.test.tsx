/*
 * Runs the whole app in a browser with a fake desktop shell and opens the first aid by command.
 * The first round answers no to each question, and the second answers yes at once.
 */
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { App } from '../../App';
import { createFakeShell } from '../../bridge/fakeShell';
import { SyncProvider } from '../../sync/SyncProvider';

test('the first aid asks five questions, and a command opens it even when its button is hidden', async () => {
  // Has to be stored before the app renders, as does the stubbed bridge below.
  localStorage.setItem('nefo-show-stuck-sos', 'false');
  const shell = createFakeShell();
  vi.stubGlobal('desktopBridge', shell.bridge);
  await render(<App />, { wrapper: SyncProvider });
  const dialog = page.getByRole('dialog');
  const next = page.getByRole('button', { name: 'No, next' });
  expect(page.getByRole('button', { name: 'SOS Mode' }).elements()).toEqual([]);

  shell.push('desktop:command', { type: 'open-sos' });
  // A word from each heading, in the order of the steps.
  for (const question of ['body', 'water', 'hungry', 'loud', 'overwhelming']) {
    await expect.element(dialog.getByRole('heading')).toHaveTextContent(question);
    await next.click();
  }
  await expect.element(dialog).not.toBeInTheDocument();

  shell.push('desktop:command', { type: 'open-sos' });
  // The first question again, so a new opening does not continue an earlier round.
  await expect.element(dialog.getByRole('heading')).toHaveTextContent('body');
  await page.getByRole('button', { name: 'Yes (check in with my body)' }).click();
  await expect.element(dialog).not.toBeInTheDocument();
});
