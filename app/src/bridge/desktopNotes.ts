import type { TaskId } from '../records/task/task';

/** The numbers of the seven notes. */
export const NOTE_SLOTS = [0, 1, 2, 3, 4, 5, 6] as const;

export type NoteSlot = (typeof NOTE_SLOTS)[number];

export const isNoteSlot = (slot: unknown): slot is NoteSlot =>
  NOTE_SLOTS.some((known) => known === slot);

export const NOTE_TARGETS = ['board', 'brainDump', 'reminders'] as const;

export type NoteTarget = (typeof NOTE_TARGETS)[number];

export type NoteSubtask = { text: string; done?: boolean; dueDate?: string | null };

/** One line of a note, which becomes a task or a reminder. */
export type DesktopNoteEntry = {
  text: string;
  dueDate?: string | null;
  subtasks?: readonly NoteSubtask[];
  /** `notes` and `url` are only used for reminders. */
  notes?: string;
  url?: string;
};

export type DesktopNotePayload = {
  slot: number;
  target: NoteTarget;
  /** The whole text of the note, as a card stores it. */
  text: string;
  entries?: readonly DesktopNoteEntry[];
  /** Instead of `entries`, for a note that becomes a single task. */
  taskText?: string;
  dueDate?: string | null;
  /** Without an id, the default list is used. */
  reminderListId?: string;
};

/** The id of the new card, or of the first new task or reminder. */
export type SentNote = { id: TaskId };

export type ReminderLists = {
  defaultId: string | null;
  lists: readonly { id: string; name: string; account: string }[];
};
