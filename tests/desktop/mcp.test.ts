/*
 * Tests the MCP page of the settings window and the life of a server process. The page is first
 * used without a backend, then in local mode, where the data source answers. After that the
 * application's own server command is saved as a server named "mine" and connected, and its
 * process must be gone once the application has quit.
 */
import { expect, test } from 'vitest';
import { openDesktop } from './openDesktop';

test('the settings can test the MCP data source, and MCP servers end with the application', async () => {
  const desktop = await openDesktop({ records: { 'nefo-tasks': [{ id: 1, text: 'Tea' }] } });
  const main = await desktop.window('index.html');
  await main.page.evaluate(() => window.desktopBridge?.settingsOpen?.({ tab: 'mcp' }));
  const { page } = await desktop.window('settings.html');
  // The tests' desktop application has no backend.
  await page.getByText('The cloud API is not deployed').first().waitFor();
  await page.getByRole('link', { name: 'API documentation' }).click();
  const documents = await desktop.window('cloud-api-docs.html');
  await documents.page.getByRole('heading', { name: 'TAVRIN cloud API' }).waitFor();
  await page.getByRole('tab', { name: 'MCP', exact: true }).click();
  await page.getByText('Local mode · Offline access').click();
  await page.getByRole('button', { name: 'Test MCP Data Source' }).click();
  await page
    .getByText(/MCP data source is ready: \d+ tools\./)
    .first()
    .waitFor();

  const servers = await page.evaluate(async () => {
    const state = await window.desktopBridge?.mcpGetState?.();
    if (!state?.success) throw new Error('No state');
    // Borrowing this command gives the test a working server without another program.
    const { command, args, env } = state.tavrin.mcp;
    const config = { mcpServers: { mine: { command, args, env } } };
    await window.desktopBridge?.mcpSaveConfig?.({ config });
    const answer = await window.desktopBridge?.mcpConnect?.({ name: 'mine' });
    // A failed answer is returned whole, so that the comparison below shows its error.
    return answer?.success ? answer.status : answer;
  });
  expect(servers).toMatchObject({ connected: true, initialized: true });
  const { pid } = servers as { pid: number };
  // Signal 0 only asks whether the process exists and does not end it. Without this check, a
  // server that never ran would pass the last one.
  expect(process.kill(pid, 0)).toBe(true);
  await desktop.quit();
  await expect.poll(() => isRunning(pid)).toBe(false);
});

function isRunning(pid: number): boolean {
  try {
    // For a process that is gone, kill throws instead of returning false.
    return process.kill(pid, 0);
  } catch {
    return false;
  }
}
