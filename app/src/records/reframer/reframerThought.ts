import { isRecord } from '../../utils/isRecord';
import { anId, aShownText, aTime, listOf, readFields } from '../read/readFields';
import { readList } from '../read/readList';

export type ReframerThought = {
  id: string;
  /** The thought that troubles the user. */
  neg: string;
  /** A kinder way to see it. */
  pos: string;
  tags: string[];
  /** When two devices have changed or deleted a thought, the newest change counts. */
  updatedAt?: string;
};

/**
 * Reads the stored thoughts. Those of older versions may lack ids and tags, which are added when they
 * are shown.
 */
export const readThoughts = (stored: unknown) => readList(stored, readThought);

function readThought(stored: unknown): Partial<ReframerThought> | undefined {
  if (!isRecord(stored)) return;
  const thought = readFields<Partial<ReframerThought>>(stored, FIELDS);
  return thought.neg?.trim() && thought.pos?.trim() ? thought : undefined;
}

const words = (value: unknown) => aShownText(value || '');

const FIELDS = {
  id: anId,
  neg: words,
  pos: words,
  tags: listOf(words),
  tag: words,
  updatedAt: aTime,
};
