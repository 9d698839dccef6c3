import type { QuickAddHistory } from '../../bridge/requests';
import { getTaskLabel } from '../../records/reference/getTaskLabel';
import { idEquals } from '../../utils/taskIdentity';

type StoredItem = QuickAddHistory['items'][number];
/** `waiting`: the task was sent, but is not in the task list yet. */
export type HistoryItem = Omit<StoredItem, 'source'> & { source: StoredItem['source'] | 'waiting' };
export type QuickAddRow = HistoryItem | { source: 'create'; text: string };

type Known = {
  historyItems: readonly HistoryItem[];
  /** The tasks that were added since the window opened, newest first. */
  sessionItems: readonly HistoryItem[];
  isHistoryVisible: boolean;
};

const MOST_RECENT = 10;
const MOST_MATCHES = 8;
/** The main window stores an added task within this time. */
const STORED_WITHIN_MS = 5000;

/** The rows below the field: the typed text as a new task, and earlier tasks that match it. */
export function buildItems(typed: string, known: Known): QuickAddRow[] {
  const text = typed.trim();
  const { historyItems, isHistoryVisible } = known;
  const added = findStored(known);
  const others = historyItems.filter((item) => !added.includes(item));
  if (!text) return isHistoryVisible ? [...added, ...others.slice(0, MOST_RECENT)] : added;

  const matches = [...added, ...others]
    .map((item) => ({ item, score: scoreMatch(item, text) }))
    .filter(({ score }) => score > 0)
    .sort((left, right) => right.score - left.score || compareAge(left.item, right.item))
    .slice(0, MOST_MATCHES)
    .map(({ item }) => item);
  const isKnown = matches.some((item) => normalize(item.text) === normalize(text));
  return isKnown ? matches : [{ source: 'create', text }, ...matches];
}

/** The added tasks, each one once: as it is stored by now, or else as it was typed. */
function findStored({ sessionItems, historyItems }: Known): HistoryItem[] {
  const isOwn = ({ id }: HistoryItem) => sessionItems.some((item) => idEquals(item.id, id));
  const others = historyItems.filter((item) => !isOwn(item));
  return sessionItems
    .map((item) => {
      const stored = historyItems.find(({ id }) => idEquals(id, item.id));
      if (stored) return stored;
      const twin = others.findIndex((other) => isSameAddition(other, item));
      return others.splice(twin, twin < 0 ? 0 : 1)[0] ?? item;
    })
    .sort(compareAge);
}

const isSameAddition = (one: HistoryItem, other: HistoryItem): boolean =>
  normalize(one.text) === normalize(other.text) &&
  Math.abs(compareAge(one, other)) < STORED_WITHIN_MS;

const normalize = (text: string) => text.trim().toLowerCase();

const compareAge = (left: HistoryItem, right: HistoryItem): number =>
  Date.parse(right.updatedAt) - Date.parse(left.updatedAt);

/** Rates a match from 0 (none) to 120 (the same text). A match in a sub-task counts a little less. */
export function scoreMatch(item: Pick<HistoryItem, 'text' | 'subtasks'>, query: string): number {
  const target = normalize(query);
  if (!target) return 1;
  const steps = (item.subtasks ?? []).map((step) => scoreText(step, target));
  const bestStep = Math.max(0, ...steps);
  return Math.max(scoreText(item, target), bestStep && bestStep - 5);
}

function scoreText(item: { text: string }, target: string): number {
  // Searches the visible text, without the addresses of links.
  const text = getTaskLabel(item).toLowerCase();
  const position = text.indexOf(target);
  if (text === target) return 120;
  if (position === 0) return 90 - Math.min(20, text.length - target.length);
  if (position > 0) return 64 - Math.min(16, position);
  return hasInOrder(text, target) ? 30 + target.length : 0;
}

function hasInOrder(text: string, letters: string): boolean {
  let position = 0;
  return [...letters].every((letter) => {
    position = text.indexOf(letter, position) + 1;
    return position > 0;
  });
}

export function formatRelative(time: string, now: number): string {
  const date = new Date(time);
  const minutes = Math.max(0, Math.round((now - date.getTime()) / 60_000));
  const hours = Math.round(minutes / 60);
  const days = Math.round(hours / 24);
  if (Number.isNaN(minutes)) return '之前';
  if (minutes < 1) return '刚刚';
  if (minutes < 60) return `${minutes} 分钟前`;
  if (hours < 24) return `${hours} 小时前`;
  if (days < 30) return `${days} 天前`;
  return date.toLocaleDateString('zh-CN', { month: 'short', day: 'numeric' });
}
