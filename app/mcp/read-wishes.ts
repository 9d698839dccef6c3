/*
 * Turns untyped bodies into typed wishes for new tasks, task changes and new cards. The exported
 * readers each give `read` a table with one check per field, and the entries of `subtasks` pass
 * through `read` as well, by way of `listOf`. A refusal is an error whose message is a code built
 * from the field's name or fixed in the code. The checks don't convert values: apart from the tab
 * and thought of a card, texts come back untrimmed.
 */
import type { TaskId, TaskPartition } from '../src/records/task/task';
import { parseStoredDate } from '../src/utils/dateUtils';
import { isRecord } from '../src/utils/isRecord';

export type NewSubtask = { text: string; done?: boolean; dueDate?: string | null };
export type SubtaskChange = Partial<NewSubtask> & { id?: TaskId; deleted?: true };
export type TaskFields = NewSubtask & { partition?: TaskPartition };

export type NewTask = { id?: TaskId; partition?: TaskPartition } & (
  | (NewSubtask & { subtasks?: readonly NewSubtask[] })
  /** `input` is an outline of tasks. The lines of `subtaskInput` become steps of its last task. */
  | { input: string; subtaskInput?: string }
);
type TaskChange = Partial<TaskFields> & {
  /** The version that the writer has read. If the task has changed since, the change is refused. */
  expectedUpdatedAt?: string | number | null;
  subtasks?: readonly SubtaskChange[];
};
type NewCard = { id?: TaskId; content: string; tab?: string; thought?: string };

/** Checks what another program has sent. The first unusable field throws its code, such as `invalid_text`. */
export function readNewTask(body: unknown): NewTask {
  const isOutline = isRecord(body) && body.input !== undefined;
  // The table for outlines has no `text`, so a body with both `input` and `text` is refused with
  // `unknown_field`.
  return read<NewTask>(body, isOutline ? OUTLINE : NEW_TASK, [isOutline ? 'input' : 'text']);
}

export function readTaskChange(body: unknown): TaskChange {
  const change = read<TaskChange>(body, TASK_CHANGE);
  // A version alone changes nothing, so it is left out of the count but stays in what is returned.
  const { expectedUpdatedAt: _version, ...fields } = change;
  if (!Object.keys(fields).length) throw new Error('nothing_to_change');
  return change;
}

export function readNewCard(body: unknown): NewCard {
  const { tab, thought, ...card } = read<NewCard>(body, NEW_CARD, ['content']);
  // A tab that is null or blank becomes undefined, while a blank thought becomes an empty string.
  return { ...card, tab: tab?.trim() || undefined, thought: thought?.trim() };
}

type Checks = Record<string, (value: unknown) => boolean>;

const isText = (value: unknown) => typeof value === 'string';
const isFilledText = (value: unknown) => typeof value === 'string' && value.trim() !== '';
const isSwitch = (value: unknown) => typeof value === 'boolean';
const isId = (value: unknown) =>
  Number.isFinite(value) || (isFilledText(value) && String(value).length <= 128);
const isPage = (value: unknown) =>
  value === 'brain-dump-primary' || value === 'brain-dump-secondary';

function isDueDate(value: unknown): boolean {
  if (value === null) return true;
  // Accepts a day alone or a day with a time, such as `2026-09-19T08:24`. What follows the minutes
  // is left to `parseStoredDate`.
  const [, day = ''] = /^(\d{4}-\d\d-\d\d)(?:$|T\d\d:\d\d)/.exec(String(value)) ?? [];
  // `Date` would silently turn 30 February into a day of March.
  const isReal = day !== '' && new Date(`${day}T12:00Z`).toJSON()?.startsWith(day) === true;
  return isText(value) && isReal && parseStoredDate(value) !== null;
}

/**
 * An entry is refused by throwing, and what its check returns is ignored. A step with a blank text
 * therefore reports `invalid_text`, and only a value that is no list reports `invalid_subtasks`
 * here. An empty list passes.
 */
const listOf = (check: (entry: unknown) => void) => (value: unknown) => {
  if (!Array.isArray(value)) return false;
  value.forEach(check);
  return true;
};

const SUBTASK: Checks = { text: isFilledText, done: isSwitch, dueDate: isDueDate };
const NEW_TASK: Checks = {
  ...SUBTASK,
  id: isId,
  partition: isPage,
  subtasks: listOf((subtask) => read(subtask, SUBTASK, ['text'])),
};
const OUTLINE: Checks = { id: isId, partition: isPage, input: isFilledText, subtaskInput: isText };
const TASK_CHANGE: Checks = {
  ...SUBTASK,
  partition: isPage,
  // Null is a version too: `applyUpdateTask` compares it with `updatedAt ?? null`, so it fits a
  // task that has no `updatedAt`.
  expectedUpdatedAt: (value) => value === null || isText(value) || Number.isFinite(value),
  subtasks: listOf(readSubtaskChange),
};
const NEW_CARD: Checks = {
  id: isId,
  content: isFilledText,
  tab: (value) => value === null || isText(value),
  thought: isText,
};

function readSubtaskChange(change: unknown) {
  const { id, ...fields } = read<SubtaskChange>(change, {
    ...SUBTASK,
    id: isId,
    deleted: (value) => value === true,
  });
  // A deletion may hold nothing but the id and `deleted`, so `{ id: 1, deleted: true, text: 'x' }`
  // with its two names is refused. A step without an id is new and needs a text. One with an id
  // needs at least one field to change.
  const names = Object.keys(fields);
  const isSound = fields.deleted
    ? id !== undefined && names.length === 1
    : id === undefined
      ? fields.text !== undefined
      : names.length > 0;
  if (!isSound) throw new Error('invalid_subtasks');
}

function read<Wish>(body: unknown, checks: Checks, required: readonly string[] = []): Wish {
  if (!isRecord(body)) throw new Error('invalid_body');
  // A field that is undefined counts as absent: it is neither checked nor copied into the result.
  const fields = Object.entries(body).filter(([, value]) => value !== undefined);
  for (const [name, value] of fields) {
    // Without `Object.hasOwn`, a field called `constructor` would find the function that every
    // plain object inherits, and pass.
    const check = Object.hasOwn(checks, name) && checks[name];
    if (!check) throw new Error('unknown_field');
    if (!check(value)) throw new Error(`invalid_${toSnakeCase(name)}`);
  }
  for (const name of required) {
    if (body[name] === undefined) throw new Error(`missing_${toSnakeCase(name)}`);
  }
  return Object.fromEntries(fields) as Wish;
}

/**
 * Makes the field names fit the codes: `dueDate` becomes `due_date`, as in `invalid_due_date`.
 */
export const toSnakeCase = (name: string) =>
  name.replace(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`);
