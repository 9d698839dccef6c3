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

/** Takes the date tokens out of one line. */
export function parseTaskLine(line: string, now?: Date): TaskInput {
  const { masked, restore } = maskReferenceLinks(line);
  const { text, date } = parseTaskInput(masked, now);
  return { text: restore(text), date };
}

/** Also reads a day or time that a line begins with, as one speaks: 明天下午三点开会. */
export const parseLeadingDatePhrase: LineParser = (line) => {
  const text = line.trim();
  const phrase = LEADING_PHRASE.exec(text)?.[0] ?? '';
  const rest = text.slice(phrase.length).trim();
  const date = phrase.replace(/\s|(?<=点)钟/g, '');
  return parseTaskLine(rest && parseDateFromText(date) ? `${rest} @${date}` : line);
};

const COUNT = /[零一二两三四五六七八九十\d]/.source;
/** 三点一起, 三点十个人 and 三点半小时 go on after the hour. */
const MINUTES = [
  '半(?!小时|[个天])',
  '[一三]刻',
  `${COUNT}{1,3}分(?!钟)`,
  `${COUNT}{1,3}(?=\\s)`,
  `${COUNT}{2}(?!${COUNT}|[个人分])`,
].join('|');
// 一点 is also "a little", 一时 "for a moment", and 时 begins 时代 or 时间. A colon needs two digits
// behind it: 1:1 and 16:9 are no times.
const TIME = new RegExp(
  `(?:凌晨|[早晚]上|[上中下]午|(?!一点(?!钟|半|[零二三四五十\\d]|一刻)|一时))${COUNT}{1,3}` +
    `(?::\\d\\d(?!\\d)|(?:点钟?|时(?![代候间期段区辰]))(?:${MINUTES})?)`,
);
const DAY = /今天|明天|大?后天|(?:下?周|星期)(?:一(?!起(?!床))|[二三四五六日天])/;
const LEADING_PHRASE = new RegExp(
  `^(?:(?:${DAY.source})(?:\\s*${TIME.source})?|${TIME.source}|(?:半|${COUNT}+)(?:分钟|小时|天)后)`,
);

// An address ends before the next link at the latest, or a text full of openings would take ages.
const REFERENCE_LINK = /\[[^[\]\r\n]*\]\(((?:(?!\]\()[^\s)])+)\)/g;

/** A private character on each side keeps the parsers away from a link. */
export function maskReferenceLinks(text: string) {
  const links: string[] = [];
  const masked = text.replace(REFERENCE_LINK, (link, target) =>
    parseReferenceUrl(target) ? `\uE000${links.push(link) - 1}\uE001` : link,
  );
  const restore = (parsed: string) =>
    parsed.replace(/\uE000(\d+)\uE001/g, (mark, index) => links[index] ?? mark);
  return { masked, restore };
}
