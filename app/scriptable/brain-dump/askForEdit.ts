import { formatDateForInput, parseTaskInput } from '../../src/utils/dateUtils';
import { ask, notice } from '../core/ask';
import { ORIGIN, run } from '../core/run';
import type { Phone } from '../phone';
import type { Subtask, Task } from './task';

declare const Safari: Phone['Safari'];

export type Edit = { text?: string; dueDate?: string | null; done?: boolean; deleted?: boolean };

/** Lets the user edit a task or sub-task. Returns the changed fields, or null if nothing changed. */
export async function askForEdit(task: Task, subtask?: Subtask): Promise<Edit | null> {
  const { text, dueDate } = subtask ?? task;
  const first = [text, formatDateForInput(dueDate)].filter(Boolean).join(' ');
  const { mode } = run.settings ?? {};
  const remove = subtask ? '删除' : mode === 'reminders' ? '删除提醒事项' : '取消事项';
  let value = first;
  while (true) {
    const answer = await ask({
      title: subtask ? '编辑子任务' : '编辑事项',
      fields: [{ placeholder: '事项内容', value }],
      actions: ['保存', { destructive: remove }, ...(mode === 'cloud' ? ['打开独立链接'] : [])],
      cancel: '取消',
    });
    if (!answer) return null;
    if (answer.action === remove) return { deleted: true };
    if (answer.place === 2) {
      Safari.open(`${ORIGIN}/brain-dump?task=${encodeURIComponent(String(task.id))}`);
      return null;
    }

    value = answer.texts[0]?.trim() ?? '';
    if (value === first) return null;
    const parsed = parseTaskInput(value);
    if (!parsed.text) {
      await notice('请输入事项内容。');
    } else if (value.length > (subtask ? 1000 : 5000)) {
      await notice('内容太长，请缩短后保存。');
    } else {
      const edit: Edit = {};
      if (parsed.text !== text) edit.text = parsed.text;
      // The field shows a date without its seconds. Only a date that reads differently was changed.
      if (formatDateForInput(parsed.date) !== formatDateForInput(dueDate)) {
        edit.dueDate = parsed.date;
      }
      return Object.keys(edit).length ? edit : null;
    }
  }
}

/** Asks for a new task or, with `parent`, for a new sub-task. */
export async function askForEntry(parent?: Task): Promise<Subtask | null> {
  const answer = await ask({
    title: parent ? '添加子任务' : '新增事项',
    message: parent?.text,
    fields: [{ placeholder: parent ? '例如：查资料 @周五' : '例如：买牛奶 @明天' }],
    actions: [parent ? '添加' : '保存'],
    cancel: '取消',
  });
  const { text, date } = parseTaskInput(answer?.texts[0]);
  return text ? { text, ...(date && { dueDate: date }) } : null;
}
