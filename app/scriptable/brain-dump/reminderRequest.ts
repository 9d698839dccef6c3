import { dateOnlyFromDate, isDateOnlyString, parseStoredDate } from '../../src/utils/dateUtils';
import { readFile, writeFile } from '../core/files';
import { type Method, refuse } from '../core/request';
import { run } from '../core/run';
import type { Phone, PhoneCalendar, PhoneReminder } from '../phone';
import { answerRead, readId } from './answerRead';
import { readText, type TaskInput } from './localRequest';
import { listFile } from './selectStorage';
import type { Task } from './task';

declare const Calendar: Phone['Calendar'];
declare const Reminder: Phone['Reminder'];

/** Written without `result` before a reminder is saved, and with it afterwards. */
type Receipt = { signature: string; startedAt: number; result?: { task: Task } };

/** Answers requests as the cloud does, from one of the phone's lists of reminders. */
export async function reminderRequest(
  method: Method,
  suffix: string,
  body?: unknown,
  requestId = '',
) {
  const lists = await Calendar.forReminders();
  const list = lists.find(({ identifier }) => identifier === run.settings?.calendarId);
  if (!list) throw refuse('所选提醒事项列表已不可用，请重新选择', 404);
  const reminders = await Reminder.all([list]);
  if (method === 'GET') return answerRead(reminders.map(reminderTask), suffix);

  const input = (body ?? {}) as TaskInput;
  if (!list.allowsContentModifications) throw refuse('所选提醒事项列表不可编辑', 403);
  if (input.subtasks) throw refuse('提醒事项模式不支持原生子任务', 400);

  const signature = JSON.stringify({ method, suffix, body });
  const receipt = readReceipts()[requestId];
  if (receipt && receipt.signature !== signature) throw refuse('请求编号冲突', 409);
  if (receipt?.result) return receipt.result;
  // The script ended while it saved: only the user can see whether the reminder is there.
  if (receipt) throw refuse('请先在提醒事项中核对保存结果，再丢弃本地重试记录');

  const reminder = findReminder(list, reminders, { method, suffix, input });
  const before = reminderTask(reminder);
  const edit = readEdit(input);
  writeReceipt(requestId, { signature, startedAt: Date.now() });
  if (input.deleted) {
    reminder.remove();
  } else {
    Object.assign(reminder, edit);
    reminder.save();
  }
  const result = { task: input.deleted ? { ...before, deleted: true } : reminderTask(reminder) };
  writeReceipt(requestId, { signature, result, startedAt: Date.now() });
  return result;
}

function reminderTask(reminder: PhoneReminder): Task {
  const { identifier, title, isCompleted, notes, priority, calendar, creationDate } = reminder;
  const { dueDate: date, dueDateIncludesTime } = reminder;
  const dueDate = date && (dueDateIncludesTime ? date.toISOString() : dateOnlyFromDate(date));
  return {
    id: identifier,
    text: title ?? '',
    done: isCompleted,
    dueDate: dueDate ?? null,
    createdAt: creationDate?.toISOString() ?? null,
    subtasks: [],
    // Reminders have no time of their last change, so their contents serve as the version.
    updatedAt: JSON.stringify([title, isCompleted, notes, dueDate, priority, calendar?.identifier]),
  };
}

type Write = { method: Method; suffix: string; input: TaskInput };

function findReminder(
  list: PhoneCalendar,
  reminders: readonly PhoneReminder[],
  { method, suffix, input }: Write,
): PhoneReminder {
  if (method === 'POST' && !suffix) {
    const reminder = new Reminder();
    reminder.calendar = list;
    return reminder;
  }
  const id = readId(suffix);
  if (method !== 'PATCH' || !id) throw refuse('不支持的操作', 400);
  const reminder = reminders.find(({ identifier }) => identifier === id);
  if (!reminder) throw refuse('提醒事项不存在', 404);
  if (reminderTask(reminder).updatedAt !== input.expectedUpdatedAt) {
    throw refuse('提醒事项已修改，请刷新', 409);
  }
  return reminder;
}

/** Reads all fields first, so that a wrong one leaves the reminder unchanged. */
function readEdit({ text, done, dueDate }: TaskInput): Partial<PhoneReminder> {
  return {
    ...(text !== undefined && { title: readText(text) }),
    ...(done !== undefined && { isCompleted: Boolean(done) }),
    ...(dueDate !== undefined && {
      dueDateIncludesTime: dueDate !== null && !isDateOnlyString(dueDate),
      dueDate: parseStoredDate(dueDate),
    }),
  };
}

function readReceipts(): Record<string, Receipt> {
  return JSON.parse(readFile(listFile('receipts')) ?? '{}');
}

/** Reads all receipts again before writing, as another run may have added one. */
function writeReceipt(requestId: string, receipt: Receipt) {
  writeFile(listFile('receipts'), { ...readReceipts(), [requestId]: receipt });
}
