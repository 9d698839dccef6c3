import { createDrafts } from './createDrafts';
import type { DraftKey } from './drafts';
import {
  findChanges,
  type Notes,
  noteChanges,
  type PartChange,
  restoreChanges,
} from './storedChanges';
import { parseOr } from './storedText';

/**
 * What the user has changed in a stored value while there was no room for it. It waits as a draft until a screen that
 * shows the value can store it. Empty if nothing waits.
 */
type Unsaved = string;

const drafts = createDrafts<Unsaved>(
  (text) => text ?? '',
  (unsaved) => unsaved || null,
);
const draftKey = (key: string): DraftKey => `nefo-unsaved-draft:${key}`;

export const readUnsaved = (key: string) => drafts.read(draftKey(key));
export const keepUnsaved = (key: string, unsaved: Unsaved) => drafts.keep(draftKey(key), unsaved);
export const listenToUnsaved = drafts.subscribe;

export const findUnsaved = (stored: unknown, value: unknown): Unsaved =>
  JSON.stringify(findChanges({ value: stored }, { value }, Number.POSITIVE_INFINITY));

/**
 * The stored value with what was not saved, or the same value if it lacks nothing of that. What has changed elsewhere
 * since `before` was stored stays as it is now.
 */
export function addUnsaved<Value>(stored: Value, unsaved: Unsaved, before: Value): Value {
  const notes: Notes = new Map();
  noteChanges(notes, parseOr<readonly PartChange[]>(unsaved, []), 'earlier');
  const later = findChanges({ value: before }, { value: stored }, Number.POSITIVE_INFINITY);
  noteChanges(notes, later, 'later');
  return restoreChanges({ value: stored }, notes).value;
}
