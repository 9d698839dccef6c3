/*
 * Follows the integrations dialog through the life of an access key and through its failures. The
 * first test works with a newly signed-up user and checks keys by sending them to the tasks
 * endpoint, so a key counts as valid or revoked by the server's answer and not by what the dialog
 * says. The other two replace single answers of the client, the clipboard or fetch to bring about
 * failures on demand.
 */
import { useState } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { signUp } from '../../../../../tests/page/signUp';
import { cloudClient } from '../../../services/cloudClient';
import CloudIntegrations from './CloudIntegrations';

const onAccount = vi.fn();

/**
 * Starts closed, so that a test can follow the focus into the dialog and back to this button.
 */
function Host() {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <button type="button" onClick={() => setOpen(true)}>
        Configure
      </button>
      <CloudIntegrations isOpen={isOpen} onClose={() => setOpen(false)} onAccount={onAccount} />
    </>
  );
}

afterEach(async () => {
  vi.restoreAllMocks();
  // Ends the session in this browser, so the next test starts signed out.
  await cloudClient.auth.signOut({ scope: 'local' });
});

/**
 * Names match by substring unless exact is set, and Copy would then also find the button for the
 * agent prompt.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
const field = (name: string) => page.getByRole('textbox', { name });
const status = page.getByRole('status');
const KEY = /^tavrin_[0-9a-f]{64}$/;
const ask = (token: string) =>
  fetch('/api/v1/tasks', { headers: { authorization: `Bearer ${token}` } });

test('a key is created, shown, copied, replaced and disabled', async () => {
  const copied = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
  // This spy replaces nothing: calls still reach the server and are merely counted.
  const calls = vi.spyOn(cloudClient, 'rpc');
  await render(<Host />);
  await button('Configure').click();
  await expect.element(status).toHaveTextContent('Sign in, then refresh status.');
  await expect.element(button('Back to settings')).toHaveFocus();
  await button('Account & sync').click();
  expect(onAccount).toHaveBeenCalledOnce();

  await signUp();
  await button('Refresh status').click();
  await expect.element(status).toHaveTextContent('The first sync is still to come.');
  await expect.element(button('Generate key')).toBeDisabled();
  // An empty task list is enough for the cloud to count as ready. The dialog learns of it at the
  // next refresh.
  await cloudClient.rpc('patch_sync_data', { p_patch: { 'nefo-tasks': [] } });
  await button('Refresh status').click();
  await expect.element(status).toHaveTextContent('No access key yet');
  await expect.element(button('Account & sync')).not.toBeInTheDocument();

  await button('Generate key').click();
  await expect.element(status).toHaveTextContent('Access key enabled');
  const first = (field('Access key').element() as HTMLInputElement).value;
  expect(first).toMatch(KEY);
  // The key card comes before the panels, so its button is the first with this name.
  await button('Copy').first().click();
  expect(copied).toHaveBeenCalledWith(first);
  expect((await ask(first)).status).toBe(200);

  await button('Reset key').click();
  await button('Cancel').click();
  // Cancelling must leave the old key in the field.
  await expect.element(field('Access key')).toHaveValue(first);
  await button('Reset key').click();
  await button('Confirm').click();
  // The replacement runs on after the press, hence the polling. The old key has to be refused by
  // the server and not just vanish from the field.
  await expect.poll(async () => (await ask(first)).status).toBe(401);
  await expect.element(field('Access key')).toHaveValue(expect.stringMatching(KEY));

  // Forgets the earlier calls, so the count below covers the next two presses alone.
  calls.mockClear();
  const refresh = button('Refresh status').element() as HTMLElement;
  refresh.click();
  // Native clicks run one straight after the other, so the second arrives before the first request
  // can be answered. One call in total shows that it was ignored.
  refresh.click();
  await expect.element(status).toHaveTextContent('Access key enabled');
  expect(calls).toHaveBeenCalledOnce();

  await button('Disable').click();
  await button('Confirm').click();
  await expect.element(status).toHaveTextContent('No access key yet');
  await expect.element(field('Access key')).toHaveValue('');
  await userEvent.keyboard('{Escape}');
  await expect.element(button('Configure')).toHaveFocus();
});

test('a key that can no longer be shown can be replaced at once', async () => {
  await signUp();
  const known = { enabled: true, cloudReady: true, createdAt: '2026-01-01' };
  const answer = (data: object) => ({ data, error: null }) as never;
  // The answers are used in order: the first for the status at opening, the second for the press
  // on View. The failure comes inside data, while the error of the call itself stays null.
  vi.spyOn(cloudClient, 'rpc')
    .mockResolvedValueOnce(answer(known))
    .mockResolvedValueOnce(answer({ ...known, error: 'key_not_recoverable' }));
  await render(<Host />);
  await button('Configure').click();
  await button('View').click();
  await expect.element(status).toHaveTextContent('This key cannot be viewed.');
  // Dots fill the field because a key exists but its text is not available.
  await expect.element(field('Access key')).toHaveValue('•'.repeat(20));
  await expect.element(button('Reset key')).toBeEnabled();
});

test('if a page comes instead of a script, it can be loaded again, and is copied as it is', async () => {
  // Just the first attempt to copy is refused.
  const copied = vi.spyOn(navigator.clipboard, 'writeText').mockRejectedValueOnce(new Error());
  // Taken before the spy is set, so that the replacement can pass other requests on without
  // calling itself.
  const { fetch } = window;
  // The page arrives with status 200 and even contains a line found in a real script. It must
  // still be treated as a failed load.
  const outside = vi
    .spyOn(window, 'fetch')
    .mockImplementation(async (input, init) =>
      String(input).endsWith('Board.scriptable')
        ? new Response('<!doctype html>const DEFAULT_API_URL')
        : fetch(input, init),
    );
  await render(<Host />);
  await button('Configure').click();
  await expect.element(button('Reload script')).toBeVisible();
  await expect.element(page.getByText('Shortcut not available yet').first()).toBeVisible();
  await button('Scriptable script').click();
  await expect.element(button('Copy failed. Retry')).toBeVisible();
  await button('Copy failed. Retry').click();
  expect(copied.mock.lastCall?.[0]).toContain('const DEFAULT_API_URL');

  // The real fetch has to be back before the reload, or the page would come again.
  outside.mockRestore();
  await button('Reload script').click();
  await expect.poll(() => button('Scriptable script').all().length).toBe(1);

  await page.getByRole('tab', { name: 'API' }).click();
  // The click has put the focus on the API tab, from which the arrow key moves to the next one.
  // The prompt button found below shows that the panel changed too.
  await userEvent.keyboard('{ArrowRight}');
  await expect.element(page.getByRole('tab', { name: 'MCP' })).toHaveFocus();
  await button('Copy Agent setup prompt').click();
  const prompt = copied.mock.lastCall?.[0].split('\n');
  // The sixth and seventh lines carry the address and the header. The prompt has a placeholder for
  // the key, so the user's own key is not copied along.
  expect(prompt?.slice(5, 7)).toEqual([
    `- URL: ${location.origin}/mcp`,
    '- Header: Authorization: Bearer YOUR_API_KEY',
  ]);
  expect(prompt).toHaveLength(17);
});
