import { isRecord } from '../utils/isRecord';
import { aShownText } from './read/readFields';

/** Longer data URLs are left out, since nobody could read the text around them. */
export const EXPORT_DATA_URL_LIMIT = 512;

export const isDataUrl = (value: unknown) => typeof value === 'string' && value.startsWith('data:');

/** The day in UTC, or the text itself if it isn't a date. */
export function formatExportDate(value: unknown): string | null {
  if (!value) return null;
  const isTime = typeof value === 'number' || value instanceof Date;
  const date = new Date(isTime ? value : toText(value));
  return Number.isNaN(date.getTime()) ? toText(value) : date.toISOString().slice(0, 10);
}

/** A damaged record may hold objects for which `String` would fail. */
const toText = (value: unknown) => String(aShownText(value ?? ''));

export function normalizeExportText(text: unknown): string {
  return toText(text)
    .replace(/\r\n?/g, '\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim();
}

export function truncateExportText(text: unknown, max = 160): string {
  const line = normalizeExportText(text).replaceAll('\n', ' ');
  if (line.length <= max) return line;
  // The cut may go through an emoji of two code units, of which half would be a broken character.
  const start = line.slice(0, max).replace(/[\uD800-\uDBFF]$/, '');
  return `${start.trimEnd()}...`;
}

export function formatExportLine(text: unknown, date?: unknown, tags: string[] = []): string {
  const day = formatExportDate(date);
  const line = day ? `${day} - ${normalizeExportText(text)}` : normalizeExportText(text);
  return tags.length ? `${line} (${tags.join(', ')})` : line;
}

export function formatExportSubtasks(subtasks: unknown): string[] {
  return listRecords(subtasks)
    .filter(({ text }) => normalizeExportText(text))
    .map(
      ({ done, text, dueDate }) => `  - [${done ? 'x' : ' '}] ${formatExportLine(text, dueDate)}`,
    );
}

/** The records in a stored value. Everything else in it is left out. */
export function listRecords(value: unknown): Record<string, unknown>[] {
  return Array.isArray(value) ? value.filter(isRecord) : [];
}
