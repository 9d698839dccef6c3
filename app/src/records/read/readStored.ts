import { isRecord } from '../../utils/isRecord';
import { readSchemes } from '../layout/layoutScheme';
import { readLayout } from '../layout/repairLayout';
import { readTasks } from '../task/readTask';
import { DATA_READERS } from './dataReaders';
import { aNumber, anId, aText, listOf, mapOf, oneOf, orNull, readFields } from './readFields';
import { TOOL_READERS } from './toolReaders';

const readTexts = (stored: unknown) => listOf(aText)(stored) ?? [];

/** Without a key of its own an action is off, but it always has a label. */
const readShortcut = (stored: unknown) =>
  isRecord(stored) && aText(stored.label) && (stored.code === null || aText(stored.code))
    ? stored
    : undefined;

/** Older entries are the bare name. */
const readPageName = (stored: unknown) =>
  isRecord(stored) ? readFields(stored, { name: aText, color: aText }) : aText(stored);

/**
 * Each key's one reader: every screen, import and merge sees what it answers, and whatever else is
 * stored breaks none of them. It answers undefined where the default has to stand in.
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
  'nefo-active-scheme-name': orNull(aText),
  'nefo-shortcuts-v4': mapOf(readShortcut),
  'nefo-focus-clock-style': oneOf('analog', 'digital'),
  'nefo-sound-intensity': aNumber(0, 1),
  'nefo-copy-format': oneOf('markdown', 'text'),
};

/** A key without a reader holds a plain setting, which has to be of its default's kind. */
export function readStored<Value>(key: string, stored: unknown, fallback: Value): Value {
  const read = READERS[key];
  if (read) return (read(stored) ?? fallback) as Value;
  const isPlain = ['boolean', 'number', 'string'].includes(typeof fallback);
  return !isPlain || typeof stored === typeof fallback ? (stored as Value) : fallback;
}
