import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import type { CloudTaskApiState, KeyAction } from '../../bridge/cloudTaskApi';
import { createFakeShell } from '../../bridge/fakeShell';
import { Settings } from './Settings';

const URLS = { url: 'https://x.example/api/v1/tasks', mcpUrl: 'https://x.example/mcp' };
const READY = { success: true, cloudReady: true, ...URLS };
const TOKEN = `tavrin_${'7'.repeat(64)}`;

/** Plays the main window, which creates and keeps the key. */
function createKeeper() {
  let enabled = false;
  return vi.fn((action: KeyAction): CloudTaskApiState => {
    // `status` changes nothing, `rotate` switches the key on and `revoke` switches it off.
    if (action !== 'status') enabled = action === 'rotate';
    // Only the answer to `rotate` carries the token, so a later `status` cannot bring it back.
    return { ...READY, enabled, ...(action === 'rotate' && { token: TOKEN }) };
  });
}

async function openPanel(manage: (action: KeyAction) => CloudTaskApiState) {
  const shell = createFakeShell({
    'cloud-task-api:manage': manage,
    'mcp:get-state': () => ({ success: false, error: 'none' }),
  });
  // Set before rendering, so that the page finds the bridge from its first call on.
  vi.stubGlobal('desktopBridge', shell.bridge);
  await render(<Settings />);
  await expect.element(tab('General')).toBeVisible();
  return shell;
}

const tab = (name: string) => page.getByRole('tab', { name, exact: true });
const button = (name: string) => page.getByRole('button', { name, exact: true });
/**
 * Gives a polling expectation, which must be awaited. Until the element exists its text is
 * undefined.
 */
const text = (id: string) => expect.poll(() => document.getElementById(id)?.textContent);
const copyKey = () => document.getElementById('api-copy-key') as HTMLButtonElement;

test('a new key is hidden when the user opens another tab, and no example contains it', async () => {
  const manage = createKeeper();
  const { calls, push } = await openPanel(manage);
  // The key's state is not asked for until its tab is opened, and then just once.
  expect(manage).not.toHaveBeenCalled();
  await tab('MCP / API').click();
  await text('api-status').toBe('API disabled');
  expect(manage.mock.calls).toEqual([['status']]);

  await button('Generate key').click();
  await text('api-key').toBe(TOKEN);
  copyKey().click();
  await text('api-status').toBe('Copied');
  expect(calls).toContainEqual(['clipboard:write-text', { text: TOKEN }]);
  // Pressing the tab that is already open does not count as leaving it, so the key stays readable.
  await tab('API').click();
  await text('api-key').toBe(TOKEN);
  await page.getByRole('combobox').selectOptions('Create task');
  await text('api-example-code').toContain('Authorization: Bearer YOUR_API_KEY');

  await userEvent.keyboard('{Escape}');
  await tab('API').click();
  await userEvent.keyboard('{ArrowLeft}');
  await expect.element(tab('MCP')).toHaveFocus();
  await text('cloud-mcp-url').toBe(URLS.mcpUrl);
  await text('cloud-mcp-config').toContain('"Bearer YOUR_API_KEY"');
  await button('Manage access key').click();
  // Going to the MCP tab and back has dropped the token. The key still exists, so the mask is
  // shown and not the dash.
  await text('api-key').toBe('•'.repeat(24));
  expect(copyKey().disabled).toBe(true);

  // A new language reaches the open panel without a reload, in the example as well as in the
  // status.
  push('settings:state', { language: 'zh-CN', shortcuts: [] });
  await text('api-example-code').toContain('给植物浇水');
  await text('api-status').toBe('API 已启用');
});

test('a key that is in use is replaced or disabled only after a confirmation', async () => {
  const manage = createKeeper();
  // Creates a key before the page opens, so that the panel starts with one in use.
  manage('rotate');
  await openPanel(manage);
  await tab('MCP / API').click();
  await button('Reset key').click();
  await button('Cancel').click();
  await button('Disable').click();
  // Forgets the recorded calls but not that the key is enabled, so the list below holds only what
  // the confirmation causes.
  manage.mockClear();
  // Looked up inside the dialog, because the panel behind it has a button of the same name.
  await page.getByRole('dialog').getByRole('button', { name: 'Disable' }).click();
  await text('api-status').toBe('API disabled');
  expect(manage.mock.calls).toEqual([['revoke']]);
  await expect.element(button('Generate key')).toBeEnabled();
});

// Each row pairs the expected status text with the shell's answer. An error without a text of its
// own, such as `unauthorized`, is shown as it is. The last answer is a success, yet no key can be
// created while `cloudReady` is false.
test.each<[string, CloudTaskApiState]>([
  [
    'Sign in in the main TAVRIN window, then refresh.',
    { success: false, error: 'sign_in_required' },
  ],
  ['unauthorized', { success: false, error: 'unauthorized' }],
  [
    'The first sync is still to come. With cloud sync on, it begins soon after you write something.',
    { ...READY, cloudReady: false },
  ],
])('no key can be created: %s', async (said, answer) => {
  await openPanel(() => answer);
  await tab('MCP / API').click();
  await text('api-status').toBe(said);
  await expect.element(button('Generate key')).toBeDisabled();
});
