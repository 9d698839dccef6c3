/*
 * Connects an assistant's client to the running desktop application and checks that changes travel
 * both ways: an edit in the window reaches list_tasks, and what the tools create or archive shows
 * in the window without a reload. Then it forbids writing and finally quits the application. The
 * steps build on each other, since later calls use earlier ids and versions and the last count
 * depends on all tasks made before.
 */
import { Client } from '@modelcontextprotocol/sdk/client/index.js';
import { StdioClientTransport } from '@modelcontextprotocol/sdk/client/stdio.js';
import { expect, onTestFinished, test } from 'vitest';
import { getTavrinMcpConfig } from '../../app/shell/mcp/tavrin-mcp';
import { openDesktop } from './openDesktop';

test('tasks that an assistant adds show at once, and the user can forbid its changes', async () => {
  const records = { 'nefo-tasks': [{ id: 1, text: 'Buy milk', done: false }] };
  const desktop = await openDesktop({ records });
  const { page } = await desktop.window('index.html');
  await page.getByText('Buy milk').first().waitFor();

  const client = new Client({ name: 'assistant', version: '1' });
  const { args, ...program } = getTavrinMcpConfig(desktop.shell);
  await client.connect(new StdioClientTransport({ ...program, args: [...args] }));
  onTestFinished(() => client.close());
  // Tools answer with JSON in their first text. A refused call also answers this way, with an
  // error field, so the test can compare it like any other result.
  async function call(name: string, given: object) {
    const { content } = await client.callTool({ name, arguments: { ...given } });
    return JSON.parse((content as { text: string }[])[0]?.text ?? '');
  }

  await page.getByRole('button', { name: 'Buy milk' }).press('Enter');
  await page.getByRole('button', { name: 'Edit task' }).press('Enter');
  await page.getByRole('textbox', { name: 'Edit task' }).fill('Buy oat milk');
  await page.keyboard.press('Enter');
  const [edited] = (await call('list_tasks', {})).tasks;
  expect(edited).toMatchObject({ id: 1, text: 'Buy oat milk' });
  const change = { id: 1, expectedUpdatedAt: edited.updatedAt, text: 'Buy two oat milks' };
  expect(await call('update_task', change)).toMatchObject({ task: { text: change.text } });

  const { task } = await call('create_task', { text: 'Call the landlord' });
  await page.getByText('Call the landlord').first().waitFor();
  const outline = { input: 'Plan the trip\n- Tickets\nWater the plants', requestId: 'a' };
  await call('import_tasks', outline);
  // The same requestId must not import twice. The answer names the same two tasks, and the dashed
  // line makes no task of its own.
  const { tasks } = await call('import_tasks', outline);
  expect(tasks).toMatchObject([{ text: 'Plan the trip' }, { text: 'Water the plants' }]);
  await page.getByText('Water the plants').first().waitFor();

  const { updatedAt } = task;
  await call('complete_task', { id: task.id, expectedUpdatedAt: updatedAt });
  // Completing the task changed its version, so the updatedAt from its creation is now out of
  // date.
  const late = await call('update_task', { id: task.id, expectedUpdatedAt: updatedAt, text: 'x' });
  expect(late).toMatchObject({ error: 'version_conflict' });
  expect(await call('archive_task', { id: 1 })).toMatchObject({ error: 'task_not_complete' });
  await call('archive_task', { id: task.id });
  await page.getByText('Call the landlord').first().waitFor({ state: 'detached' });
  const { tasks: archived } = await call('list_tasks', { source: 'archived' });
  expect(archived).toMatchObject([{ id: task.id, text: 'Call the landlord' }]);

  await call('create_board_item', { content: 'A card from afar', tab: 'Ideas' });
  await page.getByText('A card from afar').first().waitFor();

  desktop.shell.updateDesktopPreferences({ mcpAllowWrite: false });
  const card = { content: 'Not wanted' };
  expect(await call('create_board_item', card)).toMatchObject({ error: 'writes_disabled' });
  await desktop.quit();
  expect(await call('create_board_item', card)).toMatchObject({ error: 'desktop_app_not_running' });
  // Reading still works after the application has quit. Three tasks are left: the oat milks and
  // the two imported ones, as the landlord task is archived. A repeated import would have raised
  // the count.
  expect((await call('list_tasks', {})).total).toBe(3);
});
