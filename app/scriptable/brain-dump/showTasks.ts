/*
 * Shows the task list as a table and carries out what the user taps. All state lives inside
 * `showTasks`: the loaded page, the open rows, the saves in progress and a message for each row. A
 * change is drawn at once, sent through `save`, and then replaced by the stored task or undone,
 * depending on how it failed. Actions on the whole list run alone, while edits to different tasks
 * may overlap. After changing state, the code must call `draw`, which rebuilds every row.
 */
import { notice } from '../core/ask';
import { fileExists } from '../core/files';
import { type PendingOperation, pendingOperations } from '../core/journal';
import type { Refusal } from '../core/request';
import { ORIGIN, run } from '../core/run';
import { createRow, forgetRefusals } from '../core/table';
import { COLORS } from '../core/widget';
import type { Phone } from '../phone';
import { askForEdit, askForEntry, type Edit } from './askForEdit';
import { setup } from './setup';
import { getSubtasks, type Subtask, type Task, type TaskPage } from './task';
import { createTaskRows } from './taskRows';
import { cachedPage, fetchTaskPage, type HandleFailure, load, submit } from './taskStorage';

declare const Safari: Phone['Safari'];
declare const UITable: Phone['UITable'];
declare const UUID: Phone['UUID'];

const UNCONFIRMED = '待确认 · 重新运行脚本以重试';

export async function showTasks() {
  const table = new UITable();
  // The cached page is on the screen until the first load ends, and stays there if that load
  // fails.
  let data: TaskPage = cachedPage() ?? { tasks: [] };
  /** A dialog is open, or the whole list is being changed. */
  let busy = false;
  let connecting = true;
  let connectionError = '';
  // What is expanded or being saved, and what each row says about its last change, by id.
  const expanded = new Set<string>();
  const saving = new Set<string>();
  const feedback = new Map<string, string>();

  // Not awaited, so the table opens while the list is still loading. `present` resolves only when
  // the user closes the table.
  void connect();
  await table.present();

  async function connect() {
    busy = true;
    draw();
    try {
      data = await load(true);
    } catch (error) {
      connectionError = (error as Error).message || '网络连接失败';
    }
    connecting = false;
    busy = false;
    draw();
  }

  async function refresh() {
    data = await load(true);
    connectionError = '';
    forgetRefusals(feedback);
    draw();
  }

  /** Wraps a tap's handler that must run alone, and shows its errors, which nothing else would show. */
  function guard(act: () => Promise<unknown>) {
    return async () => {
      // A running save also blocks these actions, because a reload would replace the page that the
      // save is about to update.
      if (busy || saving.size) return;
      busy = true;
      try {
        await act();
      } catch (error) {
        await notice(`暂时无法连接：${(error as Error).message}`);
      }
      busy = false;
    };
  }

  /** Blocks changes while the outcome of an earlier one is unknown. The next run asks about that one. */
  function guardJournal(act: () => Promise<unknown>) {
    return guard(() =>
      fileExists(run.journal) ? notice('请关闭并重新运行脚本，先处理待确认的操作。') : act(),
    );
  }

  async function loadMore() {
    const page = await fetchTaskPage(`?limit=100&offset=${data.nextOffset}`);
    const known = new Set(data.tasks.map(({ id }) => String(id)));
    // Tasks added elsewhere shift the offsets, so the next page can repeat tasks already loaded.
    // Those are left out.
    const more = page.tasks.filter(({ id }) => !known.has(String(id)));
    data = { ...data, ...page, tasks: [...data.tasks, ...more] };
    draw();
  }

  async function create(parent?: Task) {
    const fields = await askForEntry(parent);
    if (!fields) return;
    const id = UUID.string();
    // Stands in for the entry until the answer arrives. Its temporary id lets `replace` find the
    // row, and `_pendingCreation` keeps it from being edited.
    const placeholder: Task = {
      ...fields,
      id: `pending:${id}`,
      done: false,
      _pendingCreation: true,
      subtasks: [],
    };
    if (parent) {
      replace(parent.id, { ...parent, subtasks: [...getSubtasks(parent), placeholder] });
    } else {
      data = { ...data, tasks: [placeholder, ...data.tasks], total: countAll() + 1 };
    }
    // A new sub-task is saved under its parent's id, so the parent's row is locked and carries the
    // message.
    const { id: key } = parent ?? placeholder;
    const operation: PendingOperation = parent
      ? { id, ...addressTask(parent, { subtasks: [fields] }), createdAt: Date.now() }
      : { id, method: 'POST', suffix: '', body: fields, createdAt: Date.now() };
    // Not awaited, so that the rest of the list can be used while this is saved.
    void save(key, operation, ({ message }, uncertain) => {
      // Here `uncertain` has three meanings: true if the change may have arrived, undefined if it
      // could not be stored for a retry, and false if it surely failed. Only the last undoes the
      // placeholder.
      if (uncertain) return UNCONFIRMED;
      // The change could not even be stored for later, so the typed text stays on the screen.
      if (uncertain === undefined) return `待确认：${message}`;
      // With a parent this restores it without the new sub-task; without one, `parent` is
      // undefined and the placeholder row disappears. The message then needs a notice, as no row
      // is left to show it.
      replace(key, parent);
      if (!parent) {
        data = { ...data, total: Math.max(0, countAll() - 1) };
        void notice(`未保存：${message}`);
      }
      return `未保存：${message}`;
    });
  }

  async function change(task: Task, edit: Edit, subtask?: Subtask) {
    if (busy || !canChange(task, subtask)) return;
    const { id } = subtask ?? {};
    const changes = subtask ? { subtasks: [{ id, ...edit }] } : edit;
    // The sub-task is matched by object, not by id. An empty array removes it from the list, and
    // an edit merges the new fields into a copy.
    const subtasks = getSubtasks(task).flatMap((known) =>
      known !== subtask ? known : edit.deleted ? [] : { ...known, ...edit },
    );
    replace(task.id, subtask ? { ...task, subtasks } : { ...task, ...edit });
    const operation = {
      id: UUID.string(),
      ...addressTask(task, changes),
      createdAt: Date.now(),
    };
    await save(task.id, operation, (error, uncertain) => {
      // A failed change is undone. One with an unknown outcome stays visible, except a deletion:
      // that row comes back, because it has to show the message.
      if (!uncertain || edit.deleted) replace(task.id, task);
      if (uncertain) return UNCONFIRMED;
      const isChanged = (error as Refusal).status === 409;
      return isChanged ? '事项已更新，请刷新后重试' : `未保存：${error.message}`;
    });
  }

  async function editTask(task: Task, subtask?: Subtask) {
    if (busy || !canChange(task, subtask)) return;
    busy = true;
    const edit = await askForEdit(task, subtask);
    // Must be released before `change`, which does nothing while `busy` is set.
    busy = false;
    if (edit) await change(task, edit, subtask);
  }

  function canChange(task: Task, subtask?: Subtask): boolean {
    const key = String(task.id);
    if (saving.has(key) || task._pendingCreation || subtask?._pendingCreation) return false;
    // Built just as for a real change, so it equals the suffix of any operation in the journal
    // that concerns this task. Such a task stays locked until that operation is settled.
    const { suffix } = addressTask(task, {});
    if (!pendingOperations().some((operation) => operation.suffix === suffix)) return true;
    feedback.set(key, UNCONFIRMED);
    draw();
    return false;
  }

  /** Sends a change, and shows the task as being saved meanwhile. */
  async function save(id: Task['id'], operation: PendingOperation, explain: HandleFailure<string>) {
    const key = String(id);
    saving.add(key);
    feedback.set(key, '保存中…');
    draw();
    const result = await submit(operation, (error, uncertain) => {
      feedback.set(key, explain(error, uncertain));
    });
    if (result) {
      // The stored task brings the real id and the new version. Without that version, the next
      // change would be refused as outdated.
      replace(id, result.task);
      feedback.delete(key);
      connectionError = '';
    }
    saving.delete(key);
    draw();
  }

  function replace(id: Task['id'], task?: Task) {
    // `flatMap` drops the empty array, so calling this without a task removes the row.
    const tasks = data.tasks.flatMap((known) => (known.id === id ? (task ?? []) : known));
    data = { ...data, tasks };
  }

  function countAll() {
    return data.total ?? data.tasks.length;
  }

  function draw() {
    table.removeAllRows();
    for (const row of createRows()) table.addRow(row);
    table.reload();
  }

  function createRows() {
    const { mode, calendarTitle } = run.settings ?? {};
    const tasks = data.tasks.filter(({ deleted }) => !deleted);
    // Deleted tasks stay in the page but are hidden, so they are taken off the total: 12 in all
    // with one deleted gives 11.
    const count = Math.max(0, countAll() - (data.tasks.length - tasks.length));
    const prefix = { local: '本地 · ', reminders: `${calendarTitle} · `, cloud: '' }[
      mode ?? 'cloud'
    ];
    const rows = [
      createRow({
        title: 'BrainDump',
        subtitle: `${prefix}${count} 件事项`,
        isHeader: true,
        height: 60,
        after: [
          { title: '打开网页版', onTap: () => Safari.open(`${ORIGIN}/brain-dump`), weight: 30 },
          { title: '刷新', onTap: guard(refresh), weight: 18 },
        ],
      }),
      createRow({
        after: [
          { title: '＋ 新增事项', onTap: guardJournal(() => create()), weight: 50 },
          {
            title: '设置',
            onTap: guardJournal(async () => {
              if (!(await setup())) return;
              // If the new list can't be read, the tasks of the one before must not stay on the screen.
              data = cachedPage() ?? { tasks: [] };
              draw();
              await refresh();
            }),
            weight: 50,
          },
        ],
      }),
    ];
    if (connecting || connectionError) {
      const title = connecting ? '正在连接…' : '连接失败，点击重试';
      rows.push(createRow({ title, color: COLORS.muted, onSelect: guard(refresh) }));
    } else if (!tasks.length) {
      rows.push(
        createRow({ title: '暂时没有待办事项', subtitle: '想到什么，随时记下来', height: 72 }),
      );
    }
    rows.push(...tasks.flatMap(showTask));
    // Compares loosely, so both null and undefined mean that there are no further pages.
    if (data.nextOffset != null) {
      rows.push(createRow({ title: '加载更多', color: COLORS.accent, onSelect: guard(loadMore) }));
    }
    return rows;
  }

  function showTask(task: Task) {
    const key = String(task.id);
    const expand = () => {
      if (busy) return;
      // `delete` returns false if the key was absent, so one tap opens the row and the next closes
      // it.
      if (!expanded.delete(key)) expanded.add(key);
      draw();
    };
    return createTaskRows(task, {
      feedback: feedback.get(key),
      isExpanded: expanded.has(key),
      onExpand: run.settings?.mode === 'reminders' ? undefined : expand,
      onEdit: (subtask) => void editTask(task, subtask),
      onCheck: (done, subtask) => void change(task, { done }, subtask),
      onAddSubtask: guardJournal(() => create(task)),
    });
  }
}

/**
 * Sends the version the user was looking at along with the change, so storage can refuse it with
 * 409 if the task has changed since.
 */
const addressTask = ({ id, updatedAt = null }: Task, change: object) => ({
  method: 'PATCH' as const,
  suffix: `/${encodeURIComponent(String(id))}`,
  body: { ...change, expectedUpdatedAt: updatedAt },
});
