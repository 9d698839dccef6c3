/** Reads from a line of text what is to be done, and when. */
export type LineParser = (line: string) => { text: string; date: string | null };

type CapturedSubtask = { text: string; dueDate: string | null; done: boolean };
export type CapturedTask = { text: string; dueDate: string | null; subtasks: CapturedSubtask[] };

/**
 * Matches a list item and finds its text behind the checkbox, bullet or number. The stars of bold
 * or emphasised text are no bullets, nor are the signs of `-5 °C` and `*31#`.
 */
export const SUBTASK_PREFIX_REGEX =
  /^(?:-\s\[(?<checkbox>[ xX])\]\s*|(?:-(?!\d)|•|\*(?!\d|\*|\S[^*]*\*))\s*|\d+[.)]\s+)(?<content>.+)$/;

/** Reads an outline into tasks. List items and indented lines belong to the task above them. */
export function parseBrainDumpInput(
  input: string,
  parseLine: LineParser = (text) => ({ text, date: null }),
): CapturedTask[] {
  const tasks: CapturedTask[] = [];
  let items = 0;
  for (const line of input.replaceAll('\t', '    ').split(/\r?\n/)) {
    const trimmed = line.trim();
    // Without the first check, a divider would count as a bullet with dashes behind it.
    if (!stripMarkdownSyntax(trimmed) || EMPTY_ITEM.test(trimmed)) continue;
    // Lists count up from 1. Other numbers mean something, as in "42) answer" or "12. May".
    const isCounted = !(Number.parseInt(trimmed, 10) > items + 1) && !DATE.test(trimmed);
    const item = isCounted ? SUBTASK_PREFIX_REGEX.exec(trimmed)?.groups : undefined;
    if (item) items += 1;
    const { text, date: dueDate } = parseLine(stripMarkdownSyntax(item?.content ?? trimmed));
    if (!text) continue;

    const task = tasks.at(-1);
    if (task && (item || /^\s{2}/.test(line))) {
      task.subtasks.push({ text, dueDate, done: /x/i.test(item?.checkbox ?? '') });
    } else {
      tasks.push({ text, dueDate, subtasks: [] });
    }
  }
  return tasks;
}

export function stripMarkdownSyntax(markdown: string): string {
  const text = markdown.trim();
  if (/^(?:-{3,}|\*{3,}|_{3,}|#{1,6})$/.test(text)) return '';
  return text
    .replace(/^#{1,6}\s+(?!of\s)/, '')
    .replace(/^>\s+(?![\d$€£¥])/, '')
    .replace(/^[-*+]\s\[[ xX]\]\s*/, '')
    .replace(IMAGE, '$1')
    .replace(LINK, '$1')
    .replace(BOLD, '$2')
    .replace(/`([^`]+)`/g, '$1')
    .trim();
}

/** In a name, a formula or a rating, such as `__init__`, `2**10` or `****`, the signs stand for themselves. */
const BOLD = /(?<![\w/\\*])(\*\*|__(?!\w+__))(?=[^\s*_])(.+?)(?<=[^\s*_])\1(?![\w/\\*]|\.\w)/g;

const EMPTY_ITEM = /^(?:[-*•]|\d+[.)])$/;

/** A day such as "12. May" or "3. Mai" looks like a numbered item, and would lose its number. */
const DATE =
  /^\d+\.\s+(?:january?|jänner|february?|märz|march|april|ma[iy]|jun[ei]|jul[iy]|august|september|o[ck]tober|november|de[cz]ember)(?!\p{L})/iu;

// An address may hold a pair of parentheses. `[Anna](mother)` is no link, and all its words count.
const LINK = /\[([^[\]]*)\]\((?=[^\s()]*(?:[/:#]|\.\w))(?:[^()]|\([^()]*\))*\)/g;
const IMAGE = new RegExp(`!${LINK.source}`, 'g');
