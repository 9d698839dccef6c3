import {
  type CapturedTask,
  type LineParser,
  parseBrainDumpInput,
} from '../../../supabase/functions/_shared/brainDumpInput';
import { parseDateFromText, parseTaskInput, type TaskInput } from '../../utils/dateUtils';
import { parseReferenceUrl } from '../reference/referenceLinks';

/** Reads an outline into tasks with sub-tasks. Links to cards and tasks come through untouched. */
export function parseBrainDumpText(
  text: string,
  parseLine: LineParser = parseTaskLine,
): CapturedTask[] {
  const { masked, restore } = maskReferenceLinks(text);
  const restoreText = <Entry extends { text: string }>(entry: Entry) => ({
    ...entry,
    text: restore(entry.text),
  });
  return parseBrainDumpInput(masked, parseLine).map((task) => ({
    ...restoreText(task),
    subtasks: task.subtasks.map(restoreText),
  }));
}

/** Splits a line into its text and the date that it names, such as `@明天`. */
export function parseTaskLine(line: string, now?: Date): TaskInput {
  const { masked, restore } = maskReferenceLinks(line);
  const { text, date } = parseTaskInput(masked, now);
  return { text: restore(text), date };
}

/** Takes the dates out of a text and leaves its lines as they are, which `parseTaskLine` would join. */
export const dropDates = (text: string): string =>
  text.replace(/\S.*/g, (line) => parseTaskLine(line).text).trim();

/**
 * Also reads a day or time without an `@` at the start of a line, as in 明天下午三点开会 ("meeting tomorrow
 * at three").
 */
export const parseLeadingDatePhrase: LineParser = (line) => {
  const text = line.trim();
  const phrase = LEADING_PHRASE.exec(text)?.[0] ?? '';
  const rest = text.slice(phrase.length).trim();
  const date = phrase.replace(/\s|(?<=点)钟/g, '');
  return parseTaskLine(rest && parseDateFromText(date) ? `${rest} @${date}` : line);
};

const COUNT = /[零一二两三四五六七八九十\d]/.source;
/**
 * The minutes after an hour. The exceptions leave out words that only look like minutes, as in
 * 三点十个人 ("ten people at three") or 三点半小时 ("half an hour at three").
 */
const MINUTES = [
  '半(?!小时|[个天])',
  '[一三]刻',
  `${COUNT}{1,3}分(?!钟)`,
  `${COUNT}{1,3}(?=\\s)`,
  `${COUNT}{2}(?!${COUNT}|[个人分])`,
].join('|');
// The exceptions leave out what only looks like a time: 一点 also means "a little", 一时 "for a moment", and
// 时 begins words such as 时代 ("era"). A colon needs two digits behind it, since 1:1 and 16:9 are ratios.
const TIME = new RegExp(
  `(?:凌晨|[早晚]上|[上中下]午|(?!一点(?!钟|半|[零二三四五十\\d]|一刻)|一时))${COUNT}{1,3}` +
    `(?::\\d\\d(?!\\d)|(?:点钟?|时(?![代候间期段区辰]))(?:${MINUTES})?)`,
);
const DAY = /今天|明天|大?后天|(?:下?周|星期)(?:一(?!起(?!床))|[二三四五六日天])/;
const LEADING_PHRASE = new RegExp(
  `^(?:(?:${DAY.source})(?:\\s*${TIME.source})?|${TIME.source}|(?:半|${COUNT}+)(?:分钟|小时|天)后)`,
);

// The address ends before the next `](`. Otherwise, the search would take very long in a text with
// thousands of opening brackets.
const REFERENCE_LINK = /\[[^[\]\r\n]*\]\(((?:(?!\]\()[^\s)])+)\)/g;

/**
 * Replaces links by placeholders, so that no parser looks for dates in them. `restore` puts the
 * links back.
 */
export function maskReferenceLinks(text: string) {
  const links: string[] = [];
  const masked = text.replace(REFERENCE_LINK, (link, target) =>
    parseReferenceUrl(target) ? `\uE000${links.push(link) - 1}\uE001` : link,
  );
  const restore = (parsed: string) =>
    parsed.replace(/\uE000(\d+)\uE001/g, (mark, index) => links[index] ?? mark);
  return { masked, restore };
}
