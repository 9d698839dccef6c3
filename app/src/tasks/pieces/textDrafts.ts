import type { MouseEvent } from 'react';
import { getClickTextOffset } from '../../hooks/getClickTextOffset';
import { mergeTexts } from '../../records/mergeTexts';
import type { Task, TaskId } from '../../records/task/task';
import { applyEditedDueDate, applyEditedText, toEditedText } from '../../records/task/taskEdits';
import { changeAtPath } from '../../records/task/taskTree';
import { type DraftKey, readDraft, storeDraft } from '../../storage/drafts';
import { parseOr, readText } from '../../storage/storedText';
import { formatDateDisplay } from '../../utils/dateUtils';
import { idEquals } from '../../utils/taskIdentity';
import { getReopened } from '../../writing/caret';

/** A text that the user is editing in a task. */
export type TextDraft = {
  taskId: TaskId;
  /** The task's own text, that of one of its steps, or its date in a field of its own. */
  part: 'text' | 'step' | 'date';
  /** The task or the step as it was when its editor opened. */
  record: Task;
  /** The text as it was last stored. */
  opened: string;
  text: string;
  /** The text before some of it was stored while the user looked at another window. */
  first?: string;
  caret: number | null;
};

/** Answers false when the text is not stored and its editor is to stay open. */
export type StoreDraft = (draft: TextDraft, isBlur: boolean) => boolean;

export type TextDrafts = ReturnType<typeof createTextDrafts>;

type Entry = {
  draft: TextDraft;
  /** Under this key, the text is kept for the case that the page crashes. */
  key: DraftKey;
  /**
   * The module in which the user is writing, named by the function that stores its texts. Null if the text
   * could not be stored: every module that shows the task then shows the text.
   */
  writer: StoreDraft | null;
};

/** The texts that are being edited on this page, one for each task. */
const entries = new Map<string, Entry>();
const listeners = new Set<() => void>();
let unsaved: readonly TextDraft[] = [];

export function subscribe(listener: () => void) {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/** The texts that could not be stored. The list stays the same object until one of them changes. */
export const getUnsavedTexts = () => unsaved;

/** The tasks as they will be when there is room for a text that could not be stored. */
export function applyDraft(
  tasks: readonly Task[],
  { taskId, part, record, text }: TextDraft,
): readonly Task[] {
  const path = part === 'step' ? [taskId, record.id] : [taskId];
  return changeAtPath(tasks, path, new Date().toISOString(), (task) =>
    part === 'date' ? applyEditedDueDate(task, text, record) : applyEditedText(task, text, record),
  );
}

/** The texts that the user is editing in a module. `key` is where they are kept for the next page. */
export function createTextDrafts(key: DraftKey, store: StoreDraft) {
  const find = (taskId: TaskId) => entries.get(String(taskId));
  const isWrittenHere = (taskId: TaskId) => find(taskId)?.writer === store;
  const isShown = ({ writer }: Entry) => writer === store || writer === null;
  /**
   * Stores an edited text. If the user changed nothing, nothing is stored, because another window
   * may have changed the text meanwhile.
   */
  const save = (taskId: TaskId, isBlur: boolean) => {
    const entry = find(taskId);
    if (!entry) return true;
    const { draft } = entry;
    const isSaved = draft.text === draft.opened || store(draft, isBlur);
    if (isSaved) set(taskId, null);
    else if (isBlur) set(taskId, { ...entry, writer: null });
    return isSaved;
  };

  /** Stores a text whose editor the user has not closed. A step that was emptied for a new text is not removed then. */
  const leave = ({ taskId, part, text }: TextDraft) => {
    if (part === 'step' && !text.trim()) set(taskId, null);
    else save(taskId, true);
  };

  /**
   * Stores the texts that an earlier page could not store, or that were written when it crashed. If there is still
   * no room for them, the user is told again, as they look like any other text.
   */
  const takeOver = () => {
    // Another module may have the same task open, whose text can only be written in one place at a time.
    if (entries.size && readText(key, 'session') === null) return;
    const kept: readonly TextDraft[] = parseOr(readDraft(key), []);
    for (const draft of kept) {
      if (find(draft.taskId)) continue;
      set(draft.taskId, { draft, key, writer: null });
      leave(draft);
    }
    // Several windows may have left a text, also the same one.
    if (kept.length && readText(key, 'session') === null) takeOver();
  };

  return {
    subscribe,
    list: () => [...entries.values()].filter(isShown).map(({ draft }) => draft),
    isWrittenHere,
    get(taskId: TaskId) {
      const entry = find(taskId);
      return entry && isShown(entry) ? entry.draft : null;
    },
    /**
     * Opens an editor. If another one is still open in the same task, its text is stored first. If
     * that fails, it stays open, and the answer is false.
     */
    open(draft: TextDraft) {
      const isFree = save(draft.taskId, true);
      if (isFree) set(draft.taskId, { draft, key, writer: store });
      return isFree;
    },
    change(taskId: TaskId, text: string, caret: number | null) {
      const entry = find(taskId);
      if (!entry) return;
      set(taskId, { ...entry, draft: { ...entry.draft, text, caret }, writer: store });
    },
    save,
    leave,
    /** Stores what was typed so far, and leaves the editor as it is. */
    lookAway() {
      for (const [, entry] of entries) {
        const { draft, writer } = entry;
        const { part, record, opened, text, first = opened } = draft;
        // Half a date would become words of the task, and for an emptied text, a new one may come from another window.
        if (writer !== store || part === 'date' || text === opened || !text.trim()) continue;
        if (!store(draft, true)) continue;
        const stored = applyEditedText(record, text);
        set(draft.taskId, { ...entry, draft: { ...draft, record: stored, opened: text, first } });
      }
    },
    /** Shows what is stored now in the editors in which nothing was typed. */
    follow(tasks: readonly Task[]) {
      for (const [, entry] of entries) {
        const { draft, writer } = entry;
        const { taskId, part, opened, text, first } = draft;
        if (writer !== store || part === 'date' || text !== opened) continue;
        const task = tasks.find(({ id }) => idEquals(id, taskId));
        const record =
          part === 'text' ? task : task?.subtasks?.find(({ id }) => idEquals(id, draft.record.id));
        if (!record) continue;
        const [before, stored] = [toEditedText(draft.record), toEditedText(record)];
        if (stored === before) continue;
        const merge = (typed: string) => mergeTexts(before, stored, typed);
        // A date may still stand there as it was typed, such as `@tomorrow`.
        const isMoved = record.dueDate !== draft.record.dueDate;
        const shown = isMoved ? stored : merge(text);
        const followed = {
          ...draft,
          record: { ...draft.record, text: record.text, dueDate: record.dueDate },
          opened: shown,
          text: shown,
          first: first === undefined ? first : merge(first),
        };
        set(taskId, { ...entry, draft: followed });
      }
    },
    /** Forgets an edited text, also what was stored while the user looked at another window. */
    drop(taskId: TaskId) {
      const { draft } = find(taskId) ?? {};
      if (draft?.first !== undefined) store({ ...draft, text: draft.first }, true);
      set(taskId, null);
    },
    takeOver,
  };
}

function set(taskId: TaskId, entry: Entry | null) {
  const { key } = entry ?? entries.get(String(taskId)) ?? {};
  if (!key) return;
  if (entry) entries.set(String(taskId), entry);
  else entries.delete(String(taskId));

  const all = [...entries.values()];
  // Also keeps the texts in the storage, since a page may end without an event, as when it crashes
  // or a phone needs its memory.
  const texts = all.filter((entry) => entry.key === key).map(({ draft }) => draft);
  storeDraft(key, texts.length ? JSON.stringify(texts) : null);

  const next = all.filter(({ writer }) => !writer).map(({ draft }) => draft);
  const isSame = next.length === unsaved.length && next.every((draft, i) => draft === unsaved[i]);
  if (!isSame) unsaved = next;
  for (const listener of listeners) listener();
}

/**
 * Opens the editor of a text with the caret where the user clicked. After a click beside the words,
 * or by keyboard, the caret stands between them and their date.
 */
export function openText(
  taskId: TaskId,
  part: 'text' | 'step',
  record: Task,
  click: MouseEvent,
): TextDraft {
  const text = toEditedText(record);
  const typed = getReopened();
  // Half a time, as in "@18:3", is stored as 18:03, to which no digit can be added.
  if (typed?.text.trim() && toEditedText(applyEditedText(record, typed.text)) === text) {
    return { taskId, part, record, opened: typed.text, text: typed.text, caret: typed.start };
  }
  const clicked = getClickTextOffset(click, text);
  // Words that are typed inside the date would tear it apart. Whoever wants to change it presses there once more.
  const isBeside = clicked === null || clicked > record.text.length;
  const caret = isBeside ? record.text.length : clicked;
  return { taskId, part, record, opened: text, text, caret };
}

export function openDate(task: Task): TextDraft {
  const typed = getReopened()?.text ?? '';
  const isStored = toEditedText(applyEditedDueDate(task, typed)) === toEditedText(task);
  const text = isStored ? typed : formatDateDisplay(task.dueDate);
  return { taskId: task.id, part: 'date', record: task, opened: text, text, caret: null };
}
