import type { TaskId } from '../records/task/task';

/** There are always seven notes, each in its own slot. */
export const NOTE_SLOTS = [0, 1, 2, 3, 4, 5, 6] as const;

export type NoteSlot = (typeof NOTE_SLOTS)[number];

export const isNoteSlot = (slot: unknown): slot is NoteSlot =>
  NOTE_SLOTS.some((known) => known === slot);

export const NOTE_TARGETS = ['board', 'brainDump', 'reminders'] as const;

export type NoteTarget = (typeof NOTE_TARGETS)[number];

export type NoteSubtask = { text: string; done?: boolean; dueDate?: string | null };

/** What becomes one task or one reminder. */
export type DesktopNoteEntry = {
  text: string;
  dueDate?: string | null;
  subtasks?: readonly NoteSubtask[];
  /** Both for reminders only. */
  notes?: string;
  url?: string;
};

export type DesktopNotePayload = {
  slot: number;
  target: NoteTarget;
  /** The whole note. A card holds it as it is. */
  text: string;
  entries?: readonly DesktopNoteEntry[];
  /** In place of `entries`, for a note that is one task. */
  taskText?: string;
  dueDate?: string | null;
  /** The default list unless given. */
  reminderListId?: string;
};

/** With the id of the card, or of the first task or reminder. */
export type SentNote = { id: TaskId };

export type ReminderLists = {
  defaultId: string | null;
  lists: readonly { id: string; name: string; account: string }[];
};
