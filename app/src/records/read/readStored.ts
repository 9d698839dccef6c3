import { BOARD_KEY } from '../../utils/boardSync';
import { readCards } from '../card/readCard';
import { readTasks } from '../task/readTask';
import { TOOL_READERS } from './toolReaders';

/**
 * Each key's one reader: every screen, import and merge sees what it answers, and whatever else is
 * stored breaks none of them. It answers undefined where the default has to stand in.
 */
const READERS: Record<string, (stored: unknown) => unknown> = {
  ...TOOL_READERS,
  'nefo-tasks': readTasks,
  'nefo-archived-tasks': readTasks,
  'nefo-cancelled-tasks': readTasks,
  [BOARD_KEY]: readCards,
};

/** A key without a reader holds a plain setting, which has to be of its default's kind. */
export function readStored<Value>(key: string, stored: unknown, fallback: Value): Value {
  const read = READERS[key];
  if (read) return (read(stored) ?? fallback) as Value;
  const isPlain = ['boolean', 'number', 'string'].includes(typeof fallback);
  return !isPlain || typeof stored === typeof fallback ? (stored as Value) : fallback;
}
