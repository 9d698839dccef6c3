/*
 * Checks a note of unknown shape, derives an id from its content and delivers it to the board, the
 * tasks or Reminders. The same content gives the same ids, which lets the receiving side recognise
 * what it already has; no record of sent notes is kept here. Failures come back as a result with
 * an error code, not as a rejection.
 */
import { createHash } from 'node:crypto';
import {
  type DesktopNoteEntry,
  type DesktopNotePayload,
  isNoteSlot,
  NOTE_TARGETS,
  type SentNote,
} from '../../src/bridge/desktopNotes';
import type { Result } from '../../src/bridge/requests';
import { isItemArchived } from '../../src/records/card/boardArchive';
import type { TaskId } from '../../src/records/task/task';
import { isRecord } from '../../src/utils/isRecord';
import type { TaskService } from '../tasks/task-service';

export type ReminderTask = DesktopNoteEntry & { id: string; listId?: string };

type CreateReminder = (task: ReminderTask) => Promise<{ task: { id: TaskId } }>;

export type SendDesktopNote = (note: unknown) => Promise<Result<SentNote>>;

/**
 * Makes a card, tasks or reminders of a note. Their ids follow from the note's text, so a note that
 * is sent again, after a failure or by a second press, finds what is there and adds only what is
 * missing. Only a task that is done or gone, or an archived card, is made anew.
 */
export function createDesktopNoteSender(
  { createBoardItem, createTasks }: Pick<TaskService, 'createBoardItem' | 'createTasks'>,
  { createReminder }: { createReminder?: CreateReminder } = {},
): SendDesktopNote {
  return async (note) => {
    // An empty array stands for a note that can't be used, so both kinds of refusal meet in the
    // next line.
    const entries = isNote(note) ? readEntries(note) : [];
    if (!isNote(note) || !entries.length) return { success: false, error: 'invalid_note' };
    try {
      return { success: true, id: await deliver(note, entries) };
    } catch (error) {
      return { success: false, error: (error as Error).message || 'send_failed' };
    }
  };

  async function deliver(note: DesktopNotePayload, entries: readonly DesktopNoteEntry[]) {
    const id = getNoteId(note);
    if (note.target === 'board') return pinToBoard(id, note.text.trim());
    // The first entry has the bare id, the next ones end in -1, -2 and so on. The spread can't
    // replace the id, since readEntries copies none.
    const records = entries.map((entry, index) => ({
      id: index ? `${id}-${index}` : id,
      ...entry,
    }));
    if (note.target === 'brainDump') {
      // The tasks go over in one call. The first id returned may differ from `id` if that task was
      // made anew.
      const [first = id] = await createTasks(records);
      return first;
    }
    const ids: TaskId[] = [];
    // One at a time, which keeps the order of the lines. If a later one fails, the earlier ones
    // exist already, and sending again hands them over under the same ids.
    for (const record of records) {
      const list = note.reminderListId && { listId: note.reminderListId };
      const { task } = await remind({ ...record, ...list });
      ids.push(task.id);
    }
    return ids[0] as TaskId;
  }

  // Tries `id`, then `id-again-2`, `id-again-3`, until the card that comes back is not archived.
  async function pinToBoard(id: string, content: string, time = 1): Promise<TaskId> {
    const ownId = time > 1 ? `${id}-again-${time}` : id;
    const { item } = await createBoardItem({ id: ownId, content });
    return isItemArchived(item) ? pinToBoard(id, content, time + 1) : item.id;
  }

  function remind(task: ReminderTask) {
    if (!createReminder) throw new Error('reminders_unavailable');
    return createReminder(task);
  }
}

function isNote(note: unknown): note is DesktopNotePayload {
  if (!isRecord(note)) return false;
  const { slot, target, text, reminderListId } = note;
  const hasTarget = NOTE_TARGETS.some((known) => known === target);
  const hasList = reminderListId === undefined || isFilled(reminderListId);
  return isNoteSlot(slot) && hasTarget && isFilled(text) && hasList;
}

/** Answers no entries if one of them can't be used. */
function readEntries(note: DesktopNotePayload): DesktopNoteEntry[] {
  const { target, text, taskText, dueDate, entries } = note;
  const single = { text: isFilled(taskText) ? taskText : text.trim(), dueDate };
  // The board takes the text as a whole and ignores entries. For other targets, an empty array of
  // entries stays empty, and the note is refused.
  const given = target !== 'board' && Array.isArray(entries) ? entries : [single];
  if (!given.every((entry) => isFilled(entry?.text))) return [];
  // Copies known fields only. Notes and link are passed on just for reminders.
  return given.map(({ text, dueDate, subtasks, notes, url }) => ({
    text,
    ...(dueDate && { dueDate }),
    ...(subtasks?.length && { subtasks }),
    ...(target === 'reminders' && { ...(notes && { notes }), ...(url && { url }) }),
  }));
}

function getNoteId({ slot, target, text, reminderListId }: DesktopNotePayload): string {
  // Dates, subtasks and entries are not part of the digest, so changing only those keeps the id.
  // Spaces around the text don't count either.
  const content = [slot, target, text.trim()];
  if (target === 'reminders' && reminderListId) content.push(reminderListId);
  const digest = createHash('sha256').update(JSON.stringify(content)).digest('hex');
  return `desktop-note-${digest}`;
}

const isFilled = (text: unknown): text is string => typeof text === 'string' && text.trim() !== '';
