/*
 * Turns a snapshot of stored values, looked up by their storage keys, into one Markdown document.
 * Each section has a function that returns lines, and `section` adds the heading and the note for
 * an empty one. Stored values may be damaged or missing, so they are taken as unknown and checked
 * where they are used. Nothing here reads storage or changes the records.
 */
import {
  EXPORT_DATA_URL_LIMIT,
  formatExportDate,
  formatExportLine,
  formatExportSubtasks,
  isDataUrl,
  listRecords,
  normalizeExportText,
  truncateExportText,
} from './exportLines';

type Fields = Record<string, unknown>;
/**
 * `date` is the day under which the task is grouped, or null if it has none.
 */
type DatedTask = { task: Fields; date: string | null };

/**
 * Writes all records as a document to read, share or keep. It is always in English, and can't be
 * imported: that takes the JSON backup.
 */
export function buildMarkdownExport(snapshot: Fields, now = new Date()): string {
  const lines = [
    '# Tavrin Export',
    '',
    `Exported: ${formatExportDate(now)}`,
    '',
    ...formatTaskSection('Active Tasks', snapshot['nefo-tasks']),
    ...formatTaskSection('Archived Tasks', snapshot['nefo-archived-tasks'], { includeMeta: true }),
    ...formatTaskSection('Cancelled Tasks', snapshot['nefo-cancelled-tasks'], {
      includeMeta: true,
    }),
    ...section(
      'PasteBoard',
      listRecords(snapshot['nefo-pasteboard']).flatMap(formatBoardItemLines),
    ),
    ...formatCycleSection(snapshot['nefo-cycle']),
    ...formatEnergyMenuSection(snapshot['nefo-neuro-menu-v5']),
  ];
  // The last section ends with an empty line, too. It is trimmed, so that the document ends with
  // exactly one line break.
  return `${lines.join('\n').trimEnd()}\n`;
}

/**
 * The empty string at the end becomes the blank line before the next heading.
 */
function section(title: string, lines: string[]): string[] {
  return [`## ${title}`, ...(lines.length ? lines : ['- None']), ''];
}

export function formatTaskSection(
  title: string,
  tasks: unknown,
  { includeMeta = false } = {},
): string[] {
  const lines = groupTasksByDate(tasks).flatMap(([day, entries]) => [
    `### ${day || 'No Date'}`,
    ...entries.flatMap(({ task }) => {
      const text = normalizeExportText(task.text) || 'Untitled';
      const notes = includeMeta ? taskNotes(task, day) : [];
      // The date is passed as null because the heading above already shows the day.
      return [`- ${formatExportLine(text, null, notes)}`, ...formatExportSubtasks(task.subtasks)];
    }),
  ]);
  return section(title, lines);
}

/** Groups tasks by day, the oldest day first. Tasks without a date come last. */
export function groupTasksByDate(tasks: unknown): [day: string, entries: DatedTask[]][] {
  const days = new Map<string, DatedTask[]>();
  for (const task of listRecords(tasks)) {
    const { date, dueDate, completedAt, cancelledAt, archivedAt } = task;
    // The first date that is set decides, so a task due on 2026-05-02 and completed on 2026-05-03
    // is listed under 2026-05-02. The completion counts only for tasks without a planned day.
    const day = formatExportDate(date || dueDate || completedAt || cancelledAt || archivedAt);
    const sameDay = days.get(day ?? '');
    if (sameDay) sameDay.push({ task, date: day });
    else days.set(day ?? '', [{ task, date: day }]);
  }
  // `!a` is true only for the empty key of undated tasks, which moves them to the end. Two real
  // days give 0 there and are compared as text, which for `YYYY-MM-DD` is the order of time.
  // Within a day, tasks keep their stored order.
  return [...days].sort(([a], [b]) => Number(!a) - Number(!b) || a.localeCompare(b));
}

/**
 * A date that equals the heading's day is left out, since it would say the same twice.
 */
function taskNotes({ liked, completedAt, cancelledAt }: Fields, day: string): string[] {
  const completed = formatExportDate(completedAt);
  const cancelled = formatExportDate(cancelledAt);
  return [
    liked ? 'liked' : '',
    completed && completed !== day ? `completed: ${completed}` : '',
    cancelled && cancelled !== day ? `cancelled: ${cancelled}` : '',
  ].filter(Boolean);
}

/**
 * Returns the title line and up to three indented lines. `index` counts from 0 and is used only
 * for a card without any name, so the fourth one becomes `Item 4`.
 */
export function formatBoardItemLines(card: Fields, index: number): string[] {
  const metadata = (card.metadata ?? {}) as Fields;
  const names = [metadata.title, card.title, card.filename, card.type, `Item ${index + 1}`];
  const content = typeof card.content === 'string' ? card.content.trim() : '';
  const ownUrl = /^https?:\/\//i.test(content) ? content : '';
  // A `url` that is a string comes before an address in the content, even if it is blank. When the
  // content itself serves as the address, the comparison below keeps it from being written twice.
  const url = typeof card.url === 'string' ? card.url.trim() : ownUrl;
  const description = metadata.description ?? card.description;
  const hasNote = typeof description === 'string' && description.trim() && !isDataUrl(description);
  return [
    `- **${names.map(normalizeExportText).find(Boolean)}**`,
    url ? `  - URL: ${url}` : '',
    hasNote ? `  - Note: ${truncateExportText(description)}` : '',
    content && content !== url ? `  - ${contentLine(content)}` : '',
  ].filter(Boolean);
}

function contentLine(content: string): string {
  if (!isDataUrl(content)) return `Content: ${truncateExportText(content, 240)}`;
  // A data URL is never shortened, as a part of it would be of no use: it is written whole up to
  // the limit and replaced by a remark beyond it.
  return content.length > EXPORT_DATA_URL_LIMIT
    ? 'Content omitted: embedded image/data URL'
    : `Content: ${content}`;
}

export function formatCycleSection(cycle: unknown): string[] {
  const { startDate, cycleLength, periodLength, hasPMS, hasPCOS } = (cycle ?? {}) as Fields;
  // A row without a usable value becomes false or null and is dropped below. The values are
  // formatted first, so a length of 0 stays as `0 days`, and a plain false stays as `No`.
  const rows = {
    'Start Date': formatExportDate(startDate),
    'Cycle Length': Number.isFinite(cycleLength) && `${cycleLength} days`,
    'Period Length': Number.isFinite(periodLength) && `${periodLength} days`,
    PMS: typeof hasPMS === 'boolean' && (hasPMS ? 'Yes' : 'No'),
    PCOS: typeof hasPCOS === 'boolean' && (hasPCOS ? 'Yes' : 'No'),
  };
  const lines = Object.entries(rows).flatMap(([label, value]) =>
    value ? `- ${label}: ${value}` : [],
  );
  return section('Cycle Data', lines);
}

/**
 * A menu without entries keeps its heading, with `- None` below it. The same words directly under
 * the section's title mean that there are no menus at all.
 */
export function formatEnergyMenuSection(menus: unknown): string[] {
  const lines = listRecords(menus).flatMap(({ title, items }) => {
    const entries = listRecords(items).map(
      (item) => `- ${normalizeExportText(item.title) || 'Untitled'}`,
    );
    return [
      `### ${normalizeExportText(title) || 'Menu'}`,
      ...(entries.length ? entries : ['- None']),
    ];
  });
  return section('Energy Menu', lines);
}
