/*
 * Turns cards and tasks into candidates that a reference picker can show and search. A reader for
 * each kind collects the titles and texts, and both end in one step that adds the date label and
 * the lower-case search text. Results are remembered for each source object, so a changed record
 * must be a new object, or its old candidate is returned.
 */
import { flattenTasks } from '../../utils/taskIdentity';
import { isItemInArchive } from '../card/boardArchive';
import { type BoardItem, getItemThoughts } from '../card/boardItem';
import { getBoardItemTitle } from '../card/boardItemTitle';
import { normalizeTabList } from '../card/boardTabs';
import { perObject } from '../perObject';
import type { Task } from '../task/task';
import { getTaskLabel } from './getTaskLabel';
import {
  getCandidateDateLabel,
  getItemCreatedMs,
  type ReferenceCandidate,
} from './referenceCandidates';
import type { ReferenceTarget } from './referenceLinks';
import type { ReferenceTask } from './referenceTasks';
import { stripReferenceUrls } from './referenceText';

export type ReferenceSource =
  { kind: 'board'; source: BoardItem } | { kind: 'task'; source: ReferenceTask };

/** A card or task with its key: `board:<id>` or `task:<id>`. */
export type ReferenceEntry = ReferenceSource & { key: string };

export type SearchableCandidate = ReferenceCandidate & {
  /** In milliseconds. 0 if the time is unknown. */
  createdAt: number;
  /** The text in which a search looks, in lower case. */
  searchIndex: string;
};

/**
 * The kind keeps a card and a task with the same id apart: `board:5` and `task:5`.
 */
export function getReferenceKey({ kind, sourceId }: ReferenceTarget): string {
  return `${kind}:${sourceId}`;
}

/** The names of the archived tabs may have any form in which they are stored. */
export function toReferenceCandidate(
  kind: ReferenceTarget['kind'],
  source: BoardItem | ReferenceTask,
  archivedPartitions?: unknown,
): SearchableCandidate {
  // The casts check nothing, so the caller must pass a kind that fits the source.
  if (kind === 'task') return readTask(source as ReferenceTask);
  const item = source as BoardItem;
  // Whether a card is archived also depends on the tab names, which can change while the card
  // stays the same. It is therefore decided on each call, outside the remembered result of
  // `readCard`.
  const isArchived = isItemInArchive(item, normalizeTabList(archivedPartitions));
  return isArchived ? asArchived(readCard(item)) : readCard(item);
}

const readCard = perObject((item: BoardItem) => {
  const title = getBoardItemTitle(item);
  // The content of an image is its source, which may be megabytes of data.
  const text = item.type === 'image' ? '' : item.content;
  const thoughts = getItemThoughts(item).map(({ content }) => content);
  const { id, createdAt, archivedAt } = item;
  return withSearchIndex([title, text, ...thoughts], {
    kind: 'board',
    status: 'current',
    sourceId: String(id),
    title,
    displayCreatedAt: createdAt,
    archivedAt,
    createdAt: getItemCreatedMs(item),
  });
});

/**
 * Remembered by candidate, so that an archived card also gives the same object each time.
 */
const asArchived = perObject(
  (candidate: SearchableCandidate): SearchableCandidate => ({ ...candidate, status: 'archived' }),
);

const readTask = perObject((task: ReferenceTask) => {
  // The texts of all parts go into the index of the whole task, so a match in one of them leads to
  // the id of the task that was passed in.
  const texts = flattenTasks<Task & { notes?: unknown }>([task]).flatMap((part) => [
    getTaskLabel(part),
    typeof part.notes === 'string' ? part.notes : '',
  ]);
  const { id, createdAt, dueDate, completedAt, archivedAt } = task;
  return withSearchIndex(texts, {
    kind: 'task',
    status: getTaskStatus(task),
    sourceId: String(id),
    title: getTaskLabel(task),
    displayCreatedAt: createdAt,
    dueDate,
    completedAt,
    archivedAt,
    createdAt: getItemCreatedMs(task),
  });
});

/**
 * The order decides when several marks are set: a done task that was archived counts as archived,
 * and a cancelled one as cancelled in either case.
 */
function getTaskStatus(task: ReferenceTask): ReferenceCandidate['status'] {
  if (task.cancelledAt) return 'cancelled';
  if (task.referenceArchived || task.archivedAt) return 'archived';
  return task.done ? 'completed' : 'current';
}

function withSearchIndex(
  texts: readonly string[],
  candidate: Omit<SearchableCandidate, 'searchIndex'>,
): SearchableCandidate {
  const dateLabel = getCandidateDateLabel(candidate);
  const text = stripReferenceUrls(texts.filter(Boolean).join('\n'));
  // The id and date can be searched too. The texts "Tea", "" and "Hot" of card 7 give "tea", a
  // line break and "hot 7", followed by the date label.
  const searchIndex = `${text} ${candidate.sourceId} ${dateLabel}`.toLowerCase();
  return { ...candidate, dateLabel, searchIndex };
}
