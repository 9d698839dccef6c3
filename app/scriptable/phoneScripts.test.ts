import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { startBackend } from '../../dev/backend/startBackend';
import { createPhone } from './fakePhone';

const TASKS = 'TAVRIN.scriptable';
const BOARD = 'TAVRIN-Board.scriptable';

let backend: Awaited<ReturnType<typeof startBackend>>;
beforeAll(async () => {
  backend = await startBackend();
});
afterAll(() => backend.close());

type Network = (request: Request) => Promise<Response>;

/** As the web server hands it on. */
const site: Network = async (request) => {
  const path = request.url.replace('https://tavrin.example', '');
  if (!path.startsWith('/api/')) return new Response('<html>', { status: 404 });
  const there = `http://backend.example/functions/v1/tasks-api${path.slice('/api'.length)}`;
  return backend.handler(new Request(there, request));
};

/** A phone and an account that has synchronised, with the key on the phone. */
async function openAccount(name: string, values = {}) {
  const device = await backend.signIn(`${name}@phone.example`);
  await device.rpc('patch_sync_data', { p_patch: { 'nefo-tasks': [], ...values } });
  const { data } = await device.rpc('manage_task_api_key', { p_action: 'rotate' });
  const token: string = data.token;
  let network = site;
  const phone = await createPhone((request) => network(request));
  const url = 'https://tavrin.example/api/v1/tasks';
  const connect = () =>
    phone.keychain.set('tavrin.cloud-api', JSON.stringify({ mode: 'cloud', url, token }));
  const read = async (path: string) => {
    const headers = { authorization: `Bearer ${token}` };
    return (await site(new Request(`https://tavrin.example/api/v1/${path}`, { headers }))).json();
  };
  const setNetwork = (next: Network) => {
    network = next;
  };
  return { phone, token, connect, read, setNetwork };
}

/** The cloud does what it is asked, and nobody hears of it. */
const loseAnswers: Network = async (request) => {
  await site(request);
  throw new Error('The network connection was lost.');
};

const see = (app: { list: () => string[] }, text: string) =>
  vi.waitFor(() => expect(app.list().join('\n')).toContain(text), { timeout: 10_000 });

test.each([
  ['本地模式 · 无需账号', '本地 · '],
  ['TAVRIN 云端', ''],
  ['Apple 提醒事项', '家 · '],
])('tasks go their way in the same list: %s', async (mode, prefix) => {
  const { phone, token, read } = await openAccount(`mode${prefix.length}${mode.length}`);
  const app = phone.open(TASKS);
  await app.answer('使用方式', mode);
  if (mode === 'TAVRIN 云端') {
    const form = await app.answer(
      'TAVRIN API',
      '保存',
      `https://tavrin.example/api/v1/tasks/ `,
      token,
    );
    expect(form.texts).toEqual(['https://tavrin.example/api/v1/tasks', '']);
  }
  if (mode === 'Apple 提醒事项') await app.answer('选择提醒事项列表', '家');

  await see(app, `BrainDump (${prefix}0 件事项)`);
  await see(app, '暂时没有待办事项');
  await app.tap('＋ 新增事项');
  await app.answer('新增事项', '保存', '买牛奶 @明天');
  await see(app, '☐ | 买牛奶 (9/19)');
  await app.tap('买牛奶', '☐');
  await see(app, '☑ | 买牛奶 (9/19)');
  await app.tap('买牛奶', '☑');
  await see(app, '☐ | 买牛奶 (9/19)');

  await app.tap('买牛奶');
  const { texts } = await app.answer('编辑事项', '保存', '买燕麦奶');
  expect(texts).toEqual(['买牛奶 @2026.9.19']);
  await vi.waitFor(() => expect(app.list()[2]).toMatch(/^☐ \| 买燕麦奶( \| ▸)?$/));
  if (mode === 'TAVRIN 云端') {
    expect((await read('tasks')).tasks).toMatchObject([{ text: '买燕麦奶', dueDate: null }]);
  }

  const widget = phone.open(TASKS, { widget: 'medium' });
  await widget.close();
  expect(widget.drawn).toContain('买燕麦奶');
  await app.tap('买燕麦奶');
  const remove = mode === 'Apple 提醒事项' ? '删除提醒事项' : '取消事项';
  await app.answer('编辑事项', remove);
  await see(app, `BrainDump (${prefix}0 件事项)`);
  await see(app, '暂时没有待办事项');
  await app.close();
  expect(phone.reminders.size).toBe(0);
});
