/*
 * Drives the local MCP part of the settings page in a real browser, with a fake shell answering
 * the bridge requests. `openPanel` renders the whole `Settings` page and clicks its way to the
 * panel, so each test starts from a missing snapshot and one disconnected server. Tests pass their
 * own answers to change single channels, then compare what the page shows with the `calls` that
 * the fake recorded.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { createFakeShell } from '../../bridge/fakeShell';
import type { McpServerListing } from '../../bridge/mcpServers';
import type { Requests } from '../../bridge/requests';
import { Settings } from './Settings';

const api = { running: false, disabled: true, url: null } as const;
/**
 * Its `code` is shown as it stands in the diagnostics line, and its `path` is reused wherever an
 * answer names the snapshot file.
 */
const missing = { ok: false, code: 'snapshot_missing', path: '/data/snapshot.json' } as const;
const saved = { ok: true, code: 'ok', exportedAt: 'noon', keyCount: 14, readonly: true } as const;
const files: McpServerListing = {
  name: 'files',
  command: 'npx',
  args: ['files'],
  disabled: false,
  connected: false,
  initialized: false,
  lastError: null,
  tools: [],
};
const config = { mcpServers: { files: { command: 'npx', args: ['files'] } } };

/**
 * Later answers win, so a test can replace even `mcp:get-state`. The returned shell gives access
 * to the recorded calls.
 */
async function openPanel(answers: Partial<Requests> = {}) {
  // The inner quotes belong to the stored value, which is JSON. This opens the outer "MCP / API"
  // tab at once; the inner "MCP" tab still needs a click.
  localStorage.setItem('nefo-desktop-settings-tab', '"mcp"');
  const shell = createFakeShell({
    'mcp:get-state': () => ({
      success: true,
      config,
      tavrin: {
        snapshotPath: missing.path,
        mcp: { command: 'node', args: ['server.cjs'], env: { TAVRIN_SNAPSHOT_PATH: missing.path } },
        snapshot: missing,
        api,
      },
      servers: [files],
    }),
    ...answers,
  });
  // The bridge must be in place before rendering, because the page asks for its state as soon as
  // it is mounted.
  vi.stubGlobal('desktopBridge', shell.bridge);
  await render(<Settings />);
  await page.getByRole('tab', { name: 'MCP', exact: true }).click();
  await page.getByText('Local mode · Offline access').click();
  await expect.element(page.getByText('No usable snapshot yet')).toBeVisible();
  return shell;
}

/**
 * Names must match exactly, since "Connect" would otherwise also match "Disconnect".
 */
const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
/**
 * Looked up anew at each use. In these tests `first()` is the line below the copy button and
 * `last()` the one below the server editor. The repeated line in the diagnostics is hidden from
 * roles and does not count.
 */
const status = page.getByRole('group').getByRole('status');
const editor = page.getByRole('textbox');

test('one copied text sets up an assistant, and its access to the data can be tested', async () => {
  const { calls } = await openPanel({
    'tavrin-api:get-snapshot': () => ({
      success: true,
      path: missing.path,
      snapshot: {},
      snapshotStatus: { ...saved, path: missing.path },
      api,
    }),
    'tavrin-mcp:test': () => ({
      success: false,
      code: 'mcp_timeout',
      message: 'MCP server did not respond in time.',
      snapshot: { ...saved, path: missing.path },
    }),
  });
  await expect.element(page.getByText(`${missing.path} · snapshot_missing`)).toBeVisible();
  await press('Copy Agent Setup Command');
  await expect.element(status.first()).toHaveTextContent('Agent setup command copied.');
  // A call is a pair of channel and payload. If nothing was copied, `copied` is undefined and the
  // next line fails the test.
  const [, copied] = calls.find(([channel]) => channel === 'clipboard:write-text') ?? [];
  const { text } = copied as { text: string };
  expect(text).toMatch(/^Please help me set up Tavrin MCP\.\n\nI am new/);
  // Parses from the first brace to the very end, so the introduction may hold no brace and nothing
  // may follow the JSON.
  expect(JSON.parse(text.slice(text.indexOf('{')))).toEqual({
    mcpServers: {
      tavrin: {
        command: 'node',
        args: ['server.cjs'],
        env: { TAVRIN_SNAPSHOT_PATH: missing.path },
      },
    },
  });

  await press('Update Current Snapshot');
  await expect.element(page.getByText('exportedAt noon · 14 keys')).toBeVisible();
  await press('Test MCP Data Source');
  await expect.element(status.first()).toHaveTextContent('did not respond in time');
});

test('a server is started only after a confirmation, and only a valid list is saved', async () => {
  const connected = {
    ...files,
    connected: true,
    tools: [{ name: 'read', description: '', inputSchema: null }],
  };
  const { calls } = await openPanel({
    'mcp:connect': () => ({
      success: true,
      status: { ...connected, pid: 1 },
      servers: [connected],
    }),
    'mcp:save-config': ({ config }) => {
      // The fake refuses a config by searching its JSON text for "bad name", and accepts every
      // other one.
      const success = !JSON.stringify(config).includes('bad name');
      const errors: Record<string, string> = success ? {} : { 'bad name': 'invalid_server_name' };
      return { success, errors, config: { mcpServers: {} }, servers: [] };
    },
  });
  const sent = (channel: string) => calls.filter(([name]) => name === channel);
  await page.getByText('External MCP Servers', { exact: true }).click();
  // Listing tools needs a connection too, so both buttons must ask. Waiting for the dialog to go
  // keeps the next press from meeting the old one.
  for (const action of ['Tools', 'Connect']) {
    await press(action);
    await expect.element(page.getByRole('dialog')).toHaveTextContent('Connect "files"?');
    await press('Cancel');
    await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  }
  expect([...sent('mcp:list-tools'), ...sent('mcp:connect')]).toEqual([]);
  await press('Connect');
  // The row behind the dialog has a "Connect" button as well, so the search is limited to the
  // dialog.
  await page.getByRole('dialog').getByRole('button', { name: 'Connect' }).click();
  await expect.element(page.getByText('read', { exact: true })).toBeVisible();
  await expect.element(page.getByRole('button', { name: 'Disconnect' })).toBeVisible();

  // Broken JSON is reported by the page itself and never reaches the shell.
  await editor.fill('{ "mcpServers": ');
  await press('Save Config');
  await expect.element(status.last()).toHaveTextContent('Could not parse JSON.');
  expect(sent('mcp:save-config')).toEqual([]);
  // This text parses, so it is sent, and the shell's refusal is shown as name and code.
  await editor.fill('{ "mcpServers": { "bad name": {} } }');
  await press('Save Config');
  await expect.element(status.last()).toHaveTextContent('bad name: invalid_server_name');

  // A typed text is kept while another tab is open.
  await page.getByRole('tab', { name: 'General' }).click();
  await page.getByRole('tab', { name: 'MCP / API' }).click();
  await expect.element(editor).toHaveValue('{ "mcpServers": { "bad name": {} } }');
  await userEvent.clear(editor);
  await press('Save Config');
  await expect.element(page.getByText('No MCP servers configured yet.')).toBeVisible();
  // An emptied editor is saved as an empty config instead of being reported as broken JSON.
  expect(sent('mcp:save-config').at(-1)).toEqual(['mcp:save-config', { config: {} }]);
});

test('an action without an answer counts as failed', async () => {
  await openPanel();
  await page.getByText('External MCP Servers', { exact: true }).click();
  // A bridge without methods can answer nothing. Leaving the tab and coming back restarts the
  // panel's effects under this bridge before the refresh is pressed.
  vi.stubGlobal('desktopBridge', {});
  await page.getByRole('tab', { name: 'General' }).click();
  await page.getByRole('tab', { name: 'MCP / API' }).click();
  await press('Refresh Status');
  await expect.element(status.last()).toHaveTextContent('Connection failed.');
});
