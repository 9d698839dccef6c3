/*
 * Sends the published examples to a backend started for these tests, so the documents cannot
 * promise what the API refuses. beforeAll must first store a task and make a key, as the examples
 * name the task `TASK_ID` and need access. Each text is then filled in, taken apart as an HTTP
 * request and handed to the backend's handler.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startBackend } from '../../../dev/backend/startBackend';
import { CLOUD_TASKS_API_URL } from '../../src/services/cloudApi';
import { API_EXAMPLES, buildApiExample } from '../../src/windows/settings/buildApiExample';
import { CLOUD_TOOLS } from '../../supabase/functions/tasks-api/operations';
import { EXAMPLES, MCP_CONFIGURATION } from './examples';
import { TOOL_WORDS } from './texts';

let backend: Awaited<ReturnType<typeof startBackend>>;
let token = '';
beforeAll(async () => {
  backend = await startBackend();
  const device = await backend.signIn('reader@x.example');
  const updatedAt = '2026-09-01T08:00:00.000Z';
  await device.rpc('patch_sync_data', {
    p_patch: { 'nefo-tasks': [{ id: 'TASK_ID', text: 'Tea', updatedAt }] },
  });
  token = (await device.rpc('manage_task_api_key', { p_action: 'rotate' })).data.token;
});
afterAll(() => backend.close());

/** Sends a request to the backend as the site's web server hands it on. */
const send = (address: string, init: RequestInit) => {
  // Turns `/api/v1/tasks` into `/functions/v1/tasks-api/v1/tasks` and keeps the query.
  const { pathname, search } = new URL(address);
  const path = pathname.replace(/^\/api/, '') + search;
  const there = `http://backend.example/functions/v1/tasks-api${path}`;
  return backend.handler(new Request(there, init));
};

/**
 * Each name is replaced once, at its first place, and every call makes a new UUID.
 */
const fillIn = (text: string) =>
  text.replace('YOUR_API_KEY', token).replace('REPLACE_WITH_A_UNIQUE_UUID', crypto.randomUUID());

/**
 * The version is read just before each example is sent, since an earlier one may have changed the
 * task.
 */
async function readVersion(): Promise<string> {
  const headers = { authorization: `Bearer ${token}` };
  const { tasks } = await (await send(CLOUD_TASKS_API_URL, { headers })).json();
  return tasks.find(({ id }: { id: string }) => id === 'TASK_ID').updatedAt;
}

test.each([
  ...EXAMPLES.flatMap(([title, ...texts]) => texts.map((text) => [title, text] as const)),
  ...API_EXAMPLES.map((name) => [name, buildApiExample(name, CLOUD_TASKS_API_URL, 'en')] as const),
])('the published example works: %s', async (_title, text) => {
  const filled = fillIn(text).replace('UPDATED_AT_FROM_GET', await readVersion());
  // An example is a request line, headers, an empty line and the body. Without an empty line
  // `body` stays undefined, as a read needs; a second empty line would cut the body short.
  const [head = '', body] = filled.split('\n\n');
  const [line = '', ...headers] = head.split('\n');
  const [method, address = ''] = line.split(' ');
  const said = headers.map((header) => header.split(': ') as [string, string]);
  const answer = await send(address, { method, headers: said, body });
  expect([200, 201]).toContain(answer.status);
  // The backend needs the writer's time zone to read dates in the text of a new task.
  if (method === 'POST' && address === CLOUD_TASKS_API_URL) expect(body).toContain('"timeZone"');
});

test('an assistant connects with the published configuration, and every tool is explained', async () => {
  const { url, headers } = JSON.parse(fillIn(MCP_CONFIGURATION)).mcpServers.tavrin;
  const answer = await send(url, {
    method: 'POST',
    headers: {
      ...headers,
      accept: 'application/json, text/event-stream',
      'content-type': 'application/json',
    },
    body: JSON.stringify({ jsonrpc: '2.0', id: 1, method: 'tools/list' }),
  });
  const { result } = await answer.json();
  const names = result.tools.map(({ name }: { name: string }) => name);
  expect(names).toEqual([...CLOUD_TOOLS.keys()]);
  // Words for a tool that does not exist fail here too. Sorting comes last, as it changes `names`
  // itself and the check above compares the order.
  expect(Object.keys(TOOL_WORDS).sort()).toEqual(names.sort());
});
