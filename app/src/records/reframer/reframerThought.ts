import { isRecord } from '../../utils/isRecord';
import { anId, aShownText, aTime, listOf, readFields } from '../read/readFields';
import { readList } from '../read/readList';

export type ReframerThought = {
  id: string;
  /** What the mind says by itself. */
  neg: string;
  /** A kinder way to see it. */
  pos: string;
  tags: string[];
  /** Lets a change or a return win over what other devices know. */
  updatedAt?: string;
};

/** What is a thought in a stored list. Those of older versions get their ids and tags where they are shown. */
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
