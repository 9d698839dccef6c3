/*
 * Runs the phone scripts from start to end against a fake phone and a real backend handler, and
 * checks what the user sees, what the phone stores and what the cloud holds. A test opens an
 * account, puts settings into the keychain or answers the setup dialogs, then taps rows and
 * answers alerts. The phone's requests pass through a replaceable network function, so a test can
 * lose answers, refuse changes or go offline midway. Files and keychain belong to the phone and
 * outlive a single run, which is how a second run finds a change that the first left unconfirmed.
 * The backend is shared by all tests.
 */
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

/** Hands requests on to the backend as the site's web server does. */
const site: Network = async (request) => {
  const path = request.url.replace('https://tavrin.example', '');
  if (!path.startsWith('/api/')) return new Response('<html>', { status: 404 });
  const there = `http://backend.example/functions/v1/tasks-api${path.slice('/api'.length)}`;
  return backend.handler(new Request(there, request));
};

/** An account with stored values, a phone, and the account's access key. */
async function openAccount(name: string, values = {}) {
  const device = await backend.signIn(`${name}@phone.example`);
  // The given values come last, so a test's own 'nefo-tasks' replaces the empty list.
  await device.rpc('patch_sync_data', { p_patch: { 'nefo-tasks': [], ...values } });
  const { data } = await device.rpc('manage_task_api_key', { p_action: 'rotate' });
  const token: string = data.token;
  // The phone calls whatever this variable holds at the time of a request, so setNetwork also
  // affects scripts that are already open.
  let network = site;
  const phone = await createPhone((request) => network(request));
  const url = 'https://tavrin.example/api/v1/tasks';
  // Stores the settings that the setup dialogs would otherwise ask for. It must run before the
  // script is opened.
  const connect = () =>
    phone.keychain.set('tavrin.cloud-api', JSON.stringify({ mode: 'cloud', url, token }));
  // Asks the site directly and not through the phone's network, so it shows what the cloud holds
  // even while the phone is cut off.
  const read = async (path: string) => {
    const headers = { authorization: `Bearer ${token}` };
    return (await site(new Request(`https://tavrin.example/api/v1/${path}`, { headers }))).json();
  };
  const setNetwork = (next: Network) => {
    network = next;
  };
  return { phone, token, connect, read, setNetwork };
}

/** The cloud carries out the request, but its answer is lost. */
const loseAnswers: Network = async (request) => {
  await site(request);
  throw new Error('The network connection was lost.');
};

/**
 * Unlike loseAnswers, this doesn't pass the request on: the cloud learns nothing of the change,
 * and the script waits without an error.
 */
const NEVER: Network = () => new Promise(() => {});

/**
 * Joins the rows with line breaks, so a text that ends in '\n' also pins the end of a row.
 */
const see = (app: { list: () => string[] }, text: string) =>
  vi.waitFor(() => expect(app.list().join('\n')).toContain(text), { timeout: 10_000 });

test.each([
  ['本地模式 · 无需账号', '本地 · '],
  ['TAVRIN 云端', ''],
  ['Apple 提醒事项', '家 · '],
])('tasks are added, edited, ticked and removed: %s', async (mode, prefix) => {
  // The lengths tell the accounts of the three modes apart: 5 and 11 characters give 'mode511' for
  // local mode.
  const { phone, token, read } = await openAccount(`mode${prefix.length}${mode.length}`);
  const app = phone.open(TASKS);
  await app.answer('使用方式', mode);
  if (mode === 'TAVRIN 云端') {
    // The address is entered with a space at its end, and the connection has to work all the same.
    const form = await app.answer(
      'TAVRIN API',
      '保存',
      `https://tavrin.example/api/v1/tasks/ `,
      token,
    );
    // texts holds what the fields contained before the answer: the suggested address, and nothing
    // for the key.
    expect(form.texts).toEqual(['https://tavrin.example/api/v1/tasks', '']);
  }
  if (mode === 'Apple 提醒事项') await app.answer('选择提醒事项列表', '家');

  await see(app, `BrainDump (${prefix}0 件事项)`);
  await see(app, '暂时没有待办事项');
  await app.tap('＋ 新增事项');
  // The date mark leaves the title and becomes a due date. The expected 9/19 requires a clock that
  // stands at 18 September 2026.
  await app.answer('新增事项', '保存', '买牛奶 @明天');
  await see(app, '☐ | 买牛奶 (9/19)');
  // The second argument picks a cell within the row, here the box. Without it, a tap lands on the
  // text and opens the editor.
  await app.tap('买牛奶', '☐');
  await see(app, '☑ | 买牛奶 (9/19)');
  await app.tap('买牛奶', '☑');
  await see(app, '☐ | 买牛奶 (9/19)');

  await app.tap('买牛奶');
  const { texts } = await app.answer('编辑事项', '保存', '买燕麦奶');
  // The editor shows the absolute date instead of the typed word for tomorrow, so saving on a
  // later day doesn't move it. The new text has no mark, which clears the date.
  expect(texts).toEqual(['买牛奶 @2026.9.19']);
  // Two rows come before the first task. The pattern covers the whole row, so a leftover date or
  // status fails it, while the arrow may be absent.
  await vi.waitFor(() => expect(app.list()[2]).toMatch(/^☐ \| 买燕麦奶( \| ▸)?$/));
  if (mode === 'TAVRIN 云端') {
    expect((await read('tasks')).tasks).toMatchObject([{ text: '买燕麦奶', dueDate: null }]);
  }

  // The widget is a separate run, so it finds the new text only if the edit was kept outside the
  // open list.
  const widget = phone.open(TASKS, { widget: 'medium' });
  await widget.close();
  expect(widget.drawn).toContain('买燕麦奶');
  await app.tap('买燕麦奶');
  const remove = mode === 'Apple 提醒事项' ? '删除提醒事项' : '取消事项';
  await app.answer('编辑事项', remove);
  await see(app, `BrainDump (${prefix}0 件事项)`);
  await see(app, '暂时没有待办事项');
  await app.close();
  // In reminders mode this proves the deletion. In the other two it proves that nothing was left
  // in the phone's reminders.
  expect(phone.reminders.size).toBe(0);
});

test.each([
  ['the answer is lost', loseAnswers],
  ['the phone dies before it comes', NEVER],
])('a new task is added once when %s', async (name, network) => {
  const { phone, connect, read, setNetwork } = await openAccount(`lost${name.length}`);
  connect();
  const yesterday = phone.open(TASKS);
  await see(yesterday, '暂时没有待办事项');
  // The switch comes after the first list has loaded, so it hits only the request for the new
  // task.
  setNetwork(network);
  await yesterday.tap('＋ 新增事项');
  await yesterday.answer('新增事项', '保存', '浇花');
  if (network === loseAnswers) {
    await see(yesterday, '浇花 (待确认 · 重新运行脚本以重试)');
    await yesterday.tap('＋ 新增事项');
    const { message } = await yesterday.answer('BrainDump', '好');
    expect(message).toBe('请关闭并重新运行脚本，先处理待确认的操作。');
  } else {
    await see(yesterday, '浇花 (保存中…)');
  }

  setNetwork(site);
  // The first run is not closed, as if the phone had died. The new run can know of the change only
  // from what was stored.
  const today = phone.open(TASKS);
  await today.answer('有一项操作等待确认', '重试');
  await see(today, '☐ | 浇花');
  // Requests without an id drop out. Exactly two must remain, the first attempt and its retry,
  // with the same id: that lets the cloud recognise the repeat and keep one task.
  const ids = phone.requests.flatMap(({ id }) => id ?? []);
  expect(ids).toEqual([ids[0], ids[0]]);
  expect((await read('tasks')).tasks).toHaveLength(1);
});

// The first three answers are clear refusals, so the box returns to empty. The other four leave
// open whether the cloud made the change, even a 200 without a usable body, so the tick stays and
// waits for confirmation.
test.each([
  [409, '{"error":"version_conflict"}', '事项已更新，请刷新后重试', '☐'],
  [429, '{"error":"rate_limited"}', '未保存：rate_limited', '☐'],
  [400, '<html>', '未保存：HTTP 400（响应不是 JSON）', '☐'],
  [405, '{}', '待确认', '☑'],
  [503, '{}', '待确认', '☑'],
  [200, '<html>', '待确认', '☑'],
  [200, '{}', '待确认', '☑'],
])('a tick that is answered with %s %s shows "%s"', async (status, body, feedback, box) => {
  const task = { id: 7, text: '浇花', done: false, updatedAt: 1_700_000_000_000 };
  const name = `tick${status}${body.length}`;
  const { phone, connect, read, setNetwork } = await openAccount(name, {
    'nefo-tasks': [task, { ...task, id: 8, text: '买菜' }],
  });
  connect();
  const app = phone.open(TASKS);
  await see(app, '☐ | 浇花');
  // Each request gets a new Response, because a body can be read only once.
  setNetwork(async () => new Response(body, { status }));
  // Two tasks are ticked in a row, since one unconfirmed tick must not block the next.
  await app.tap('买菜', '☐');
  await see(app, `${box} | 买菜 (${feedback}`);
  await app.tap('浇花', '☐');
  await see(app, `${box} | 浇花 (${feedback}`);
  // A refused change is over. Any other is kept for the next run.
  expect(phone.files.has('/documents/tavrin-pending-operation.json')).toBe(box === '☑');

  setNetwork(site);
  if (box === '☑') {
    // A tap on a tick that still waits must not undo it: both tasks have to end up done.
    await app.tap('浇花', '☑');
  } else {
    // Reloading also clears the message, so the row must match exactly.
    await app.tap('刷新');
    await vi.waitFor(() => expect(app.list()[2]).toBe('☐ | 浇花 | ▸'));
  }
  await app.close();
  const next = phone.open(TASKS);
  // Each waiting change gets its own question, so there are two to answer. After refusals the list
  // is empty and no question is expected.
  for (const _tick of box === '☑' ? [7, 8] : []) await next.answer('有一项操作等待确认', '重试');
  await see(next, `${box} | 浇花`);
  const done = box === '☑';
  expect((await read('tasks')).tasks).toMatchObject([{ done }, { done }]);
});

test('a change that was not confirmed for a week can only be discarded', async () => {
  const { phone, connect, setNetwork } = await openAccount('week');
  connect();
  const app = phone.open(TASKS);
  await see(app, '暂时没有待办事项');
  setNetwork(loseAnswers);
  await app.tap('＋ 新增事项');
  await app.answer('新增事项', '保存', '浇花');
  await see(app, '待确认');
  // With the network working again, only the age of the change can stop the retry.
  setNetwork(site);

  // Seven days are 604,800,000 ms. The extra minute takes the change just past the limit.
  vi.setSystemTime(Date.now() + 7 * 86_400_000 + 60_000);
  const late = phone.open(TASKS);
  await late.answer('有一项操作等待确认', '重试');
  expect((await late.answer('BrainDump', '好')).message).toContain('超过去重期限');
  await late.close();
  // The refused retry leaves the record in place, so the next run asks again.
  const next = phone.open(TASKS);
  await next.answer('有一项操作等待确认', '丢弃本地重试记录');
  // Discarding removes only the phone's record. The task appears because the cloud had stored it
  // before the answer was lost.
  await see(next, '浇花');
});

test.each([
  [TASKS, { 'nefo-tasks': [{ id: 1, text: '浇花' }] }],
  [BOARD, { 'nefo-pasteboard': [{ id: 1, content: '浇花' }] }],
])(
  'widgets ask the cloud once an hour, and wait longer after each failure: %s',
  async (name, values) => {
    const { phone, connect, setNetwork } = await openAccount(`widget${name.length}`, values);
    connect();
    // Moves the clock on from the previous draw, so the waits add up. Two widgets are opened
    // before either is closed, and a count of 1 means that they shared one request.
    const draw = async (minutes: number) => {
      vi.setSystemTime(Date.now() + minutes * 60_000);
      phone.requests.length = 0;
      const widgets = ['small', 'large'].map((widget) => phone.open(name, { widget }));
      for (const widget of widgets) await widget.close();
      for (const { drawn } of widgets.slice(0, 1)) expect(drawn).toContain('浇花');
      const isStale = widgets.map(({ drawn }) => drawn.includes('离线缓存'));
      return [phone.requests.length, isStale[0]];
    };
    expect(await draw(0)).toEqual([1, false]);
    // No request 58 minutes after the first. The next draw is 58 + 3 = 61 minutes after it, past
    // the hour, and asks again.
    expect(await draw(58)).toEqual([0, false]);
    expect(await draw(3)).toEqual([1, false]);
    expect(phone.requests[0]?.bytes).toBe(0);

    setNetwork(async () => {
      throw new Error('offline');
    });
    expect(await draw(61)).toEqual([1, true]);
    // The wait doubles from 15 to 240 minutes and then stays at 360. Each round looks one minute
    // before and one after the end: for 15, nothing at 14 minutes and one request at 16.
    for (const delay of [15, 30, 60, 120, 240, 360, 360]) {
      expect(await draw(delay - 1)).toEqual([0, true]);
      expect(await draw(2)).toEqual([1, true]);
    }
    const refuse = async (minutes: number, status: number, headers = {}) => {
      setNetwork(async () => new Response('{}', { status, headers }));
      expect(await draw(minutes)).toEqual([1, true]);
    };
    // 7200 seconds are 120 minutes, so nothing is sent after 119 and one request after 121. The
    // server's shorter wait replaces the 360 minutes that the failures had reached.
    await refuse(361, 429, { 'retry-after': '7200' });
    expect(await draw(119)).toEqual([0, true]);
    // A refused key makes the widget wait a whole day: no request after 1439 minutes, one after
    // 1441.
    await refuse(2, 401);
    expect(await draw(24 * 60 - 1)).toEqual([0, true]);
    setNetwork(site);
    expect(await draw(2)).toEqual([1, false]);
  },
);

test('a link from the phone is saved on the board with its tab and thoughts', async () => {
  const { phone, connect, read, setNetwork } = await openAccount('board', {
    'nefo-pasteboard': [{ id: 4, content: '旧的', createdAt: '2026-01-01T08:00:00.000Z' }],
    'nefo-pasteboard-tabs': ['阅读'],
  });
  connect();
  // The query holds '4' as text while the stored id is a number. The item must still be found,
  // with its thoughts unfolded from the start.
  const app = phone.open(BOARD, { query: { item: '4' } });
  await see(app, '旧的');
  await see(app, '＋ 添加想法');

  await app.tap('＋ 新增内容');
  await app.answer('新增内容', '保存', 'https://example.com/a');
  const { actions } = await app.answer('保存到哪个分区？', '输入新分区名');
  expect(actions).toEqual(['不分区', '分区：阅读', '输入新分区名']);
  await app.answer('新分区', '保存', '周末');
  await see(app, 'https://example.com/a (周末)');
  await app.tap('https://example.com/a', '▸');
  await app.tap('＋ 添加想法');
  await app.answer('添加想法', '保存', '值得看');
  await see(app, 'https://example.com/a (周末) | 1');
  await app.tap('https://example.com/a');
  await app.answer('内容', '打开链接');
  // The link opens some time after the alert is answered, hence the wait.
  await vi.waitFor(() => expect(phone.opened).toEqual(['https://example.com/a']));

  setNetwork(loseAnswers);
  await app.tap('旧的');
  await app.answer('旧的', '删除');
  await app.answer('删除内容？', '删除');
  await see(app, '旧的 (删除待确认 · 重新运行脚本以重试)');
  await app.tap('＋ 新增内容');
  // While the deletion is unconfirmed, new content is refused before its form appears.
  expect((await app.answer('Board', '好')).message).toContain('有操作尚未确认');
  await app.close();

  setNetwork(site);
  const next = phone.open(BOARD);
  // The first attempt had already deleted the item in the cloud, so the retry must also succeed
  // for an item that is gone.
  expect((await next.answer('有操作等待确认', '重试')).message).toBe('');
  await see(next, 'Board (1 条内容)');
  const { items } = await read('board-items?includeFullContent=true');
  expect(items).toMatchObject([{ tab: '周末', thoughts: [{ content: '值得看' }] }]);
});

// The first text lacks its closing brace and can't be parsed. The second parses but is incomplete.
// Both must lead to the same failure row, with the file left as it was.
test.each([
  ['a store that cannot be read', '{"tasks":[]', /^连接失败/],
  ['a store without its lists', '{"tasks":[]}', /^连接失败/],
])('%s is not overwritten', async (_name, text, row) => {
  const { phone } = await openAccount('damaged');
  const store = '/documents/braindump-local-data.json';
  phone.files.set(store, text);
  phone.keychain.set('tavrin.cloud-api', '{"mode":"local"}');
  const app = phone.open(TASKS);
  await vi.waitFor(() => expect(app.list()[2]).toMatch(row));
  await app.tap('＋ 新增事项');
  await app.answer('新增事项', '保存', '浇花');
  await see(app, '浇花 (待确认');
  expect(phone.files.get(store)).toBe(text);
});

test('the phone stores tasks with up to thirty sub-tasks, and repeats no change', async () => {
  const { phone } = await openAccount('local');
  phone.keychain.set('tavrin.cloud-api', '{"mode":"local"}');
  const app = phone.open(TASKS);
  await see(app, '暂时没有待办事项');
  await app.tap('＋ 新增事项');
  await app.answer('新增事项', '保存', '搬家');
  await see(app, '☐ | 搬家 | ▸');
  await app.tap('搬家', '▸');
  for (let count = 1; count <= 31; count++) {
    await app.tap('＋ 添加子任务');
    await app.answer('添加子任务', '添加', `箱子 ${count} @周五`);
    // The line break keeps 0/3 from matching 0/30.
    if (count <= 30) await see(app, `☐ | 搬家 | 0/${count}\n`);
  }
  await see(app, '搬家 (未保存：子任务最多 30 项) | 0/30');
  // The space after the 3 keeps this from matching 箱子 30.
  await app.tap('箱子 3 ', '☐');
  await see(app, '搬家 | 1/30');
  await app.close();

  // As if the script had ended after saving, before it could remove the change from its journal.
  const store = JSON.parse(phone.files.get('/documents/braindump-local-data.json') ?? '');
  // The store keeps finished requests by id, each with its content as JSON text. The defaults only
  // satisfy the types if there is none.
  const [[id = '', { signature = '' } = {}] = []] = Object.entries<{ signature?: string }>(
    store.requests,
  );
  // Rebuilds the change under its old id. The store must recognise it, so the retry leaves one
  // task instead of adding a second.
  const operation = { id, ...JSON.parse(signature), createdAt: Date.now() };
  phone.files.set('/documents/braindump-local-pending.json', JSON.stringify(operation));
  const next = phone.open(TASKS);
  await next.answer('有一项操作等待确认', '重试');
  await see(next, 'BrainDump (本地 · 1 件事项)');
});

test('a reminder that may have been saved is not saved twice, and one changed elsewhere is kept', async () => {
  const { phone } = await openAccount('reminders');
  const settings = { mode: 'reminders', calendarId: 'home/1', calendarTitle: '家' };
  phone.keychain.set('tavrin.cloud-api', JSON.stringify(settings));
  const app = phone.open(TASKS);
  await see(app, '暂时没有待办事项');
  await app.tap('＋ 新增事项');
  await app.answer('新增事项', '保存', '浇花 @明天下午3点');
  await see(app, '☐ | 浇花 (9/19 15:00)');
  const [reminder] = phone.reminders.values();
  // Changes only the notes, as another app might. The tick must then be refused even though the
  // title is the same.
  if (reminder) phone.reminders.set(reminder.identifier, { ...reminder, notes: '少一点水' });
  await app.tap('浇花', '☐');
  await see(app, '☐ | 浇花 (9/19 15:00 · 事项已更新，请刷新后重试)');

  // Only the first save fails; later ones would work and be counted. The single call at the end
  // thus proves that the retry didn't save again.
  const save = vi.spyOn(phone.reminders, 'set').mockImplementationOnce(() => {
    throw new Error('interrupted');
  });
  await app.tap('＋ 新增事项');
  await app.answer('新增事项', '保存', '喂猫');
  await see(app, '喂猫 (待确认');
  await app.close();
  const next = phone.open(TASKS);
  await next.answer('有一项操作等待确认', '重试');
  const { message } = await next.answer('BrainDump', '好');
  expect(message).toContain('请先在提醒事项中核对保存结果，再丢弃本地重试记录');
  expect(save).toHaveBeenCalledOnce();
});

test('a newer script is offered until the user skips it, and so is the one after it', async () => {
  const { phone, setNetwork } = await openAccount('update');
  phone.keychain.set('tavrin.cloud-api', '{"mode":"local"}');
  const publish = (scriptableBrainDump: unknown) =>
    setNetwork(async () => Response.json({ scriptableBrainDump }));
  const offer = async (revision: unknown, choice: string) => {
    publish(revision);
    const app = phone.open(TASKS);
    await app.answer('有新版本可用', choice);
    return app;
  };
  const expectList = async (revision: unknown) => {
    publish(revision);
    await see(phone.open(TASKS), '暂时没有待办事项');
  };
  // None of these brings an offer: 3 isn't new enough, 4.5 isn't whole and '4' is text.
  for (const revision of [3, 4.5, '4']) await expectList(revision);
  await see(await offer(4, '跳过此版本'), '暂时没有待办事项');
  // The skipped revision stays silent in later runs, but 5 is offered again.
  await expectList(4);
  await (await offer(5, '下载更新')).close();
  expect(phone.opened).toEqual(['https://tavrin.example/examples/TAVRIN.scriptable']);
});
