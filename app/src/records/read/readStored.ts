import { isRecord } from '../../utils/isRecord';
import { readSchemes } from '../layout/layoutScheme';
import { readLayout } from '../layout/repairLayout';
import { readTasks } from '../task/readTask';
import { DATA_READERS } from './dataReaders';
import {
  aNumber,
  anId,
  aText,
  aTextOrNull,
  listOf,
  mapOf,
  oneOf,
  orNull,
  readFields,
} from './readFields';
import { TOOL_READERS } from './toolReaders';

const readTexts = (stored: unknown) => listOf(aText)(stored) ?? [];

/** A shortcut without a key is switched off, but still has a label. */
const readShortcut = (stored: unknown) =>
  isRecord(stored) && aText(stored.label) && (stored.code === null || aText(stored.code))
    ? stored
    : undefined;

/** Older versions stored only the name. */
const readPageName = (stored: unknown) =>
  isRecord(stored) ? readFields(stored, { name: aText, color: aText }) : aText(stored);

/**
 * The reader of each key. Every screen, import and merge gets what it returns, so damaged values break
 * none of them. It returns undefined if the default value has to be used.
 */
const READERS: Record<string, (stored: unknown) => unknown> = {
  ...DATA_READERS,
  ...TOOL_READERS,
  'nefo-tasks': readTasks,
  'nefo-archived-tasks': readTasks,
  'nefo-cancelled-tasks': readTasks,
  'nefo-brain-dump-page-names': mapOf(readPageName),
  'nefo-brain-focused-task-id': orNull(anId),
  'nefo-recent-archive-searches': readTexts,
  'nefo-recent-references': readTexts,
  'nefo-layout': readLayout,
  'nefo-saved-layouts': readSchemes,
  'nefo-deleted-presets': readTexts,
  'nefo-active-scheme-name': aTextOrNull,
  'nefo-shortcuts-v4': mapOf(readShortcut),
  'nefo-focus-clock-style': oneOf('analog', 'digital'),
  'nefo-sound-intensity': aNumber(0, 1),
  'nefo-copy-format': oneOf('markdown', 'text'),
};

/**
 * Reads a stored value. A key without a reader holds a plain setting, which must have the same type as
 * its default.
 */
export function readStored<Value>(key: string, stored: unknown, fallback: Value): Value {
  const read = READERS[key];
  if (read) return (read(stored) ?? fallback) as Value;
  const isPlain = ['boolean', 'number', 'string'].includes(typeof fallback);
  return !isPlain || typeof stored === typeof fallback ? (stored as Value) : fallback;
}
