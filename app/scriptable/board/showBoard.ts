/*
 * Runs the interactive board as one table, which `draw` rebuilds from the state that the inner
 * functions share. `add` and `remove` change `items` before the cloud has answered and then pass
 * an operation to `save`. That submits it, puts the returned item in place, or calls back so that
 * the change can be undone and explained. A refresh replaces `items` as a whole, so it is refused
 * while a save is running, and changes are refused while it loads.
 */
import { ask, notice } from '../core/ask';
import { writeFile } from '../core/files';
import { type PendingOperation, pendingOperations } from '../core/journal';
import type { Refusal } from '../core/request';
import { ORIGIN, run } from '../core/run';
import { createRow, fitHeight, forgetRefusals } from '../core/table';
import { COLORS } from '../core/widget';
import type { Phone } from '../phone';
import { type BoardItem, describeItem } from './boardItem';
import { cached, choosePartition, load, submit } from './cloudBoard';
import { setup } from './setup';
import { showContent } from './showContent';

declare const Safari: Phone['Safari'];
declare const UITable: Phone['UITable'];
declare const UUID: Phone['UUID'];
declare const args: Phone['args'];

const MAX_CONTENT = 10_000;
const UNCONFIRMED = '有操作尚未确认，请重新运行脚本后重试。';

export async function showBoard() {
  const table = new UITable();
  let items = cached();
  let loading = false;
  let connectionError = false;
  let prompting = false;
  // The card tapped in the widget, if any, starts expanded.
  const expanded = new Set([args.queryParameters?.item ?? '']);
  // The rows that are being saved, and what each row says about its last change, by id.
  const saving = new Set<string>();
  const feedback = new Map<string, string>();

  // Not awaited: `refresh` draws the cached items before its first `await`, so the table is filled
  // when it appears, and the fresh items follow. It catches a failed load itself.
  void refresh();
  await table.present();

  async function refresh() {
    if (loading || saving.size) return;
    loading = true;
    draw();
    try {
      items = await load();
      connectionError = false;
      forgetRefusals(feedback);
    } catch {
      connectionError = true;
    }
    loading = false;
    draw();
  }

  async function changeConnection() {
    if (loading || prompting || saving.size) return;
    if (!(await prompt(setup))) return;
    // Cleared first, so that a failed load does not leave the former connection's items on screen.
    items = [];
    await refresh();
  }

  /** Blocks other taps while a dialog is open, as two dialogs at once would replace each other. */
  async function prompt<Answer>(show: () => Promise<Answer>): Promise<Answer> {
    prompting = true;
    try {
      return await show();
    } finally {
      prompting = false;
    }
  }

  async function add(parent?: BoardItem) {
    if (loading || prompting || (parent && isBusy(parent))) return;
    // Operations that this table is sending now do not count, as their keys are in `saving`. What
    // remains was left unconfirmed, and blocks further additions until the script runs again.
    if (pendingOperations().some(({ key }) => !saving.has(String(key)))) return notice(UNCONFIRMED);
    const entry = await prompt(() => askForContent(parent));
    if (!entry) return;

    const id = UUID.string();
    const { content, tab } = entry;
    const placeholder: BoardItem = { id: `pending:${id}`, content, _pending: true, thoughts: [] };
    if (tab) placeholder.partition = tab;
    // The row that the answer will replace: the parent for a thought, the placeholder for a new
    // item.
    const { id: key } = parent ?? placeholder;
    if (parent) {
      expanded.add(String(key));
      // A copy, so that `parent` itself stays as it was and can be put back.
      replace(key, { ...parent, thoughts: [...(parent.thoughts ?? []), placeholder] });
    } else {
      items = [placeholder, ...items];
    }
    const suffix = parent ? `/${encodeURIComponent(String(key))}/thoughts` : '';
    const refusal = await save({ id, key, suffix, body: entry, createdAt: Date.now() }, (error) => {
      // The change may have reached the cloud, so the placeholder stays in view instead of
      // inviting a second entry.
      if (error.uncertain) return '待确认 · 重新运行脚本以重试';
      // Puts the old parent back. For a new item `parent` is undefined, which takes the
      // placeholder out.
      replace(key, parent);
      return `未保存：${error.message}`;
    });
    // The refused item's row is gone and its feedback with it, so a dialog has to tell. A refused
    // thought is explained on its parent's row.
    if (refusal && !refusal.uncertain && !parent) await notice(`未保存：${refusal.message}`);
  }

  async function remove(item: BoardItem) {
    if (loading || prompting || isBusy(item)) return;
    const { id: key } = item;
    // Unlike `add`, this minds only operations on the same item.
    if (pendingOperations().some((pending) => String(pending.key) === String(key))) {
      return notice(UNCONFIRMED);
    }
    const answer = await prompt(() =>
      ask({
        title: '删除内容？',
        message: '内容和想法将移到 TAVRIN 回收站。',
        actions: [{ destructive: '删除' }],
        cancel: '取消',
      }),
    );
    if (!answer) return;

    // Remembered for the undo: taking b out of a, b, c gives 1, and b goes back between the first
    // one and the rest.
    const place = items.findIndex(({ id }) => id === key);
    items = items.filter(({ id }) => id !== key);
    const operation = {
      id: UUID.string(),
      key,
      suffix: `/${encodeURIComponent(String(key))}/delete`,
      body: { expectedUpdatedAt: item.updatedAt || null },
      createdAt: Date.now(),
    };
    const refusal = await save(operation, (error) => {
      // The item returns even when the outcome is uncertain, so that its row can carry the
      // message.
      items = [...items.slice(0, place), item, ...items.slice(place)];
      return error.uncertain ? '删除待确认 · 重新运行脚本以重试' : `未删除：${error.message}`;
    });
    // Keeps the deleted item from reappearing out of the cache at the next start. Placeholders are
    // left out, as they stand for unsaved content. No etag is stored, so the next load does not
    // present one for a list that has changed.
    if (!refusal) writeFile(run.cache, { items: items.filter(({ _pending }) => !_pending) });
  }

  /** Sends a change, and shows the row as being saved meanwhile. */
  async function save(operation: PendingOperation, explain: (error: Refusal) => string) {
    const key = String(operation.key);
    saving.add(key);
    feedback.set(key, '保存中…');
    draw();
    // A failed submission is returned, not thrown; null means that the change was saved.
    let refusal: Refusal | null = null;
    try {
      const item = await submit(operation);
      // A deletion brings no item, and its row is already gone.
      if (item) replace(operation.key, item);
      feedback.delete(key);
    } catch (error) {
      refusal = error as Refusal;
      // `explain` also undoes the change in `items`, so it has to run before the `draw` below.
      feedback.set(key, explain(refusal));
    }
    saving.delete(key);
    draw();
    return refusal;
  }

  function replace(key: unknown, item?: BoardItem) {
    // An empty array vanishes in `flatMap`, so a call without an item removes the row. The
    // comparison is strict: the key '7' would not find the id 7, so callers pass the id as it is.
    items = items.flatMap((known) => (known.id === key ? (item ?? []) : known));
  }

  function isBusy({ id, _pending }: BoardItem) {
    return _pending || saving.has(String(id));
  }

  function draw() {
    table.removeAllRows();
    for (const row of createRows()) table.addRow(row);
    table.reload();
  }

  function createRows() {
    const rows = [
      createRow({
        title: 'Board',
        subtitle: `${items.length} 条内容`,
        isHeader: true,
        height: 60,
        after: [
          { title: '打开网页版', onTap: () => Safari.open(`${ORIGIN}/board`), weight: 30 },
          { title: '刷新', onTap: tap(refresh), weight: 18 },
        ],
      }),
      createRow({
        after: [
          { title: '＋ 新增内容', onTap: tap(() => add()), weight: 50 },
          { title: '设置', onTap: tap(changeConnection), weight: 50 },
        ],
      }),
    ];
    if (loading || connectionError) {
      const title = loading ? '正在连接…' : '连接失败，点击重试';
      rows.push(createRow({ title, color: COLORS.muted, onSelect: tap(refresh) }));
    } else if (!items.length) {
      rows.push(
        createRow({ title: '暂时没有收藏', subtitle: '随时记下值得留下的内容', height: 72 }),
      );
    }
    return [...rows, ...items.flatMap(createItemRows)];
  }

  function createItemRows(item: BoardItem) {
    const { id, thoughts = [], tab, partition } = item;
    const key = String(id);
    const isExpanded = expanded.has(key);
    const title = describeItem(item);
    const expand = () => {
      // `delete` returns false if the key was absent, so one tap expands the row and the next
      // collapses it.
      if (!expanded.delete(key)) expanded.add(key);
      draw();
    };
    // Feedback takes the place of the partition's name while there is some. The button shows the
    // number of thoughts, and an arrow only if there are none.
    const row = createRow({
      title,
      subtitle: feedback.get(key) ?? tab ?? partition,
      height: fitHeight(title, 22, 30, [72, 120]),
      after: [
        {
          title: String(thoughts.length || (isExpanded ? '▾' : '▸')),
          onTap: expand,
          color: COLORS.muted,
        },
      ],
      onSelect: tap(() => showItem(item)),
    });
    if (!isExpanded) return [row];
    const thoughtRows = thoughts.map(({ content = '' }) =>
      createRow({
        title: content,
        height: fitHeight(content, 21, 20, [60, 160]),
        isChild: true,
        onSelect: tap(() => showContent(content, '想法')),
      }),
    );
    const addRow = createRow({
      title: '    ＋ 添加想法',
      color: COLORS.accent,
      isChild: true,
      onSelect: tap(() => add(item)),
    });
    return [row, ...thoughtRows, addRow];
  }

  function showItem(item: BoardItem) {
    const { id, content = '', title, url, _pending } = item;
    // Content serves as the link only if it is a single web address; a space or a word before it
    // rules that out.
    const link = url || (/^https?:\/\/\S+$/.test(content) ? content : undefined);
    // A placeholder's id exists only on the phone, so no page can be opened for it.
    const itemId = _pending ? undefined : id;
    return showContent(content, title || '内容', link, () => remove(item), itemId);
  }
}

/** An error in a tap's handler is shown by nothing else. */
const tap = (act: () => Promise<unknown>) => () =>
  void act().catch((error: Error) => notice(error.message));

/**
 * Gives null for a cancelled dialog, blank text, text over the limit or a cancelled choice of
 * partition; `add` then stops without a change.
 */
async function askForContent(parent?: BoardItem) {
  const answer = await ask({
    title: parent ? '添加想法' : '新增内容',
    message: parent && describeItem(parent),
    fields: [{ placeholder: parent ? '想法' : '文字或链接' }],
    actions: ['保存'],
    cancel: '取消',
  });
  const content = answer?.texts[0]?.trim();
  if (!content) return null;
  if (content.length > MAX_CONTENT) {
    await notice('内容不能超过 10000 字。');
    return null;
  }
  // A thought goes under its parent, so no partition is asked for.
  if (parent) return { content };
  const tab = await choosePartition();
  return tab === null ? null : { content, tab };
}
