import {
  dateOnlyFromDate,
  formatShortDateTime,
  LEGACY_DATE_REGEX,
  parseStoredDate,
} from '../../utils/dateUtils';
import { getItemCreatedAt } from '../task/creationTime';
import type { ReferenceTarget } from './referenceLinks';

type Time = string | number | null;

/** A card or task in the search for references. */
export type ReferenceCandidate = ReferenceTarget & {
  status: 'current' | 'archived' | 'completed' | 'cancelled';
  title: string;
  dueDate?: Time;
  archivedAt?: Time;
  completedAt?: Time;
  /** The stored time. `createdAt` may have been read from the id instead. */
  displayCreatedAt?: Time;
  createdAt?: Time;
  dateLabel?: string;
  /** Whether another candidate has the same title, and whether one has the same title and date. */
  duplicateTitle?: boolean;
  duplicateDate?: boolean;
};

export function markDuplicateCandidates<Candidate extends ReferenceCandidate>(
  candidates: readonly Candidate[],
): Candidate[] {
  const keysOf = (candidate: Candidate) => duplicateKeys(candidate, getCandidateDateKey(candidate));
  const counts = new Map<string, number>();
  for (const key of candidates.flatMap(keysOf)) counts.set(key, (counts.get(key) ?? 0) + 1);
  return candidates.map((candidate) => {
    const [duplicateTitle, duplicateDate] = keysOf(candidate).map((key) => counts.get(key) !== 1);
    return { ...candidate, duplicateTitle, duplicateDate };
  });
}

/** The keys by which an index finds candidates with the same title, and with the same title and day. */
export function getCandidateDuplicateKeys(candidate: ReferenceCandidate): [string, string] {
  return duplicateKeys(candidate, getCandidateDateLabel(candidate));
}

/**
 * The detail behind a candidate's title: its date, and its id if another candidate has the same title
 * and date.
 */
export function getCandidateDetailLabel(candidate: ReferenceCandidate, locale: string): string {
  const { sourceId, duplicateTitle, duplicateDate } = candidate;
  const date = formatShortDateTime(getCandidateDate(candidate), locale);
  if (!date) return duplicateTitle ? sourceId : '';
  return duplicateTitle && duplicateDate ? `${date} · ${sourceId}` : date;
}

/** The day by which a candidate can be found. */
export function getCandidateDateLabel(candidate: ReferenceCandidate): string {
  const { dateLabel, dueDate, archivedAt, completedAt, createdAt } = candidate;
  if (dateLabel !== undefined) return dateLabel;
  return timestampDateKey([dueDate, archivedAt, completedAt, createdAt].find(parseStoredDate));
}

/** The day of a stored time in the user's time zone. */
export function timestampDateKey(time: unknown): string {
  return dateOnlyFromDate(parseStoredDate(time));
}

export function getItemCreatedMs(item: {
  id: string | number;
  createdAt?: string | number;
}): number {
  return parseStoredDate(getItemCreatedAt(item))?.getTime() ?? 0;
}

type Titled = Pick<ReferenceCandidate, 'title'>;

export function sortTitleMatchesFirst<Entry>(
  entries: readonly Entry[],
  query: string,
  getCandidate = (entry: Entry): Titled => entry as Titled,
): readonly Entry[] {
  const needle = query.trim().toLowerCase();
  const isMatch = (entry: Entry) => getCandidate(entry).title.toLowerCase().includes(needle);
  return needle
    ? [...entries.filter(isMatch), ...entries.filter((entry) => !isMatch(entry))]
    : entries;
}

export function getCandidateDate(candidate: ReferenceCandidate): Time | undefined {
  const { dueDate, archivedAt, completedAt, displayCreatedAt, createdAt } = candidate;
  return [dueDate, archivedAt, completedAt, displayCreatedAt, createdAt].find(parseStoredDate);
}

export function getCandidateDateKey(candidate: ReferenceCandidate): string {
  const value = getCandidateDate(candidate);
  const date = parseStoredDate(value);
  if (!date || LEGACY_DATE_REGEX.test(String(value))) return dateOnlyFromDate(date);
  return `${dateOnlyFromDate(date)} ${date.getHours()}:${date.getMinutes()}`;
}

function duplicateKeys({ kind, title }: ReferenceCandidate, date: string): [string, string] {
  const titleKey = `${kind}:${title.trim().toLowerCase()}`;
  return [titleKey, `${titleKey}\0${date}`];
}
