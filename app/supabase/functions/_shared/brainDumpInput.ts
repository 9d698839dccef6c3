/** Reads from a line of text what is to be done, and when. */
export type LineParser = (line: string) => { text: string; date: string | null };

type CapturedSubtask = { text: string; dueDate: string | null; done: boolean };
export type CapturedTask = { text: string; dueDate: string | null; subtasks: CapturedSubtask[] };

/**
 * Matches a list item and finds its text behind the checkbox, bullet or number. The stars of bold
 * or emphasised text are no bullets.
 */
export const SUBTASK_PREFIX_REGEX =
  /^(?:-\s\[(?<checkbox>[ xX])\]\s*|(?:[-•]|\*(?!\*|\S[^*]*\*))\s*|\d+[.)]\s+)(?<content>.+)$/;

/** Reads an outline into tasks. List items and indented lines belong to the task above them. */
export function parseBrainDumpInput(
  input: string,
  parseLine: LineParser = (text) => ({ text, date: null }),
): CapturedTask[] {
  const tasks: CapturedTask[] = [];
  for (const line of input.replaceAll('\t', '    ').split(/\r?\n/)) {
    const trimmed = line.trim();
    // Without the first check, a divider would count as a bullet with dashes behind it.
    if (!stripMarkdownSyntax(trimmed) || EMPTY_ITEM.test(trimmed)) continue;
    const item = DATE.test(trimmed) ? undefined : SUBTASK_PREFIX_REGEX.exec(trimmed)?.groups;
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
    .replace(/^#{1,6}\s+/, '')
    .replace(/^>\s+/, '')
    .replace(/^[-*+]\s\[[ xX]\]\s*/, '')
    .replace(IMAGE, '$1')
    .replace(LINK, '$1')
    .replace(/\*\*(.+?)\*\*/g, '$1')
    .replace(/__(.+?)__/g, '$1')
    .replace(/`([^`]+)`/g, '$1')
    .trim();
}

const EMPTY_ITEM = /^(?:[-*•]|\d+[.)])$/;

/** A day such as "12. May" or "3. Mai" looks like a numbered item, and would lose its number. */
const DATE =
  /^\d+\.\s+(?:january?|jänner|february?|märz|march|april|ma[iy]|jun[ei]|jul[iy]|august|september|o[ck]tober|november|de[cz]ember)(?!\p{L})/iu;

// An address may hold a pair of parentheses. `[Anna](mother)` is no link, and all its words count.
const LINK = /\[([^[\]]*)\]\((?=[^\s()]*(?:[/:#]|\.\w))(?:[^()]|\([^()]*\))*\)/g;
const IMAGE = new RegExp(`!${LINK.source}`, 'g');
