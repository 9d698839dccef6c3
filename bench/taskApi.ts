/*
 * Calls the backend's handler directly, so the times contain no network. It signs in, stores the
 * records, creates a key, and then asks for tasks with that key as a phone would. The two widget
 * scripts use the same backend and key afterwards, and must run before it is closed.
 */
import { createPhone } from '../app/scriptable/fakePhone';
import { startBackend } from '../dev/backend/startBackend';
import type { Row } from './rows';

/** How long the server needs for a phone's request: the heavy user's first 50 tasks out of all. */
export async function taskApi(records: Record<string, unknown>): Promise<Row[]> {
  const backend = await startBackend();
  const device = await backend.signIn('bench@tavrin.example');
  await device.rpc('patch_sync_data', { p_patch: records });
  const { data } = await device.rpc('manage_task_api_key', { p_action: 'rotate' });
  const headers = { authorization: `Bearer ${data.token}` };
  const address = 'http://backend.example/functions/v1/tasks-api/v1/tasks?limit=50';

  const rows: Row[] = [];
  // With 21 runs, the median is the eleventh smallest time.
  for (let run = 0; run < 21; run++) {
    const start = performance.now();
    const answer = await backend.handler(new Request(address, { headers }));
    // Reading the answer is part of the measured time.
    const { tasks } = await answer.json();
    const measured = performance.now() - start;
    // Also catches an error answer, which has no `tasks`, so that a quick refusal cannot pass for
    // a quick answer.
    if (tasks?.length !== 50) throw new Error('The server did not answer 50 tasks.');
    rows.push({ what: '50 tasks from the server', measured, goal: 100 });
  }
  rows.push(...(await phoneWidgets(backend.handler, data.token)));
  await backend.close();
  return rows;
}

/** How much a phone's widget downloads each hour. */
async function phoneWidgets(
  network: (request: Request) => Promise<Response>,
  token: string,
): Promise<Row[]> {
  const phone = await createPhone(network);
  const url = 'https://backend.example/functions/v1/tasks-api/v1/tasks';
  phone.keychain.set('tavrin.cloud-api', JSON.stringify({ mode: 'cloud', url, token }));
  for (const script of ['TAVRIN.scriptable', 'TAVRIN-Board.scriptable']) {
    const widget = phone.open(script, { widget: 'large' });
    await widget.close();
    if (!/还有 \d+/.test(widget.drawn.join())) throw new Error('A widget is empty.');
  }
  // Counts the requests of both scripts together, so one for each makes two.
  if (phone.requests.length !== 2) throw new Error('A widget did not ask just once.');
  return phone.requests.map(({ path, bytes }) => ({
    what: path.includes('tasks?') ? "a phone's widget of tasks" : "a phone's widget of cards",
    measured: bytes / 1000,
    goal: 20,
    unit: 'kB',
  }));
}
