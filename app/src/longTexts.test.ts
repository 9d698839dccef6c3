/*
 * Guards the functions that read users' texts against work that grows with the square of the
 * length. Each row of the table wraps one function so that it takes a single text, and the test
 * runs it on long repetitions of each piece after several beginnings. The results don't matter,
 * only the processor time. Slow pieces are collected instead of failing at once, so that the
 * message names them all.
 */
import { expect, test } from 'vitest';
import { parseBrainDumpInput } from '../supabase/functions/_shared/brainDumpInput';
import { toggleChecklistLine } from './board/state/toggleChecklistLine';
import { splitMarkdown } from './board/text/splitMarkdown';
import { buildMarkdownExport } from './records/buildMarkdownExport';
import type { BoardItem } from './records/card/boardItem';
import { getBoardItemTitle } from './records/card/boardItemTitle';
import { normalizeBulletText } from './records/card/bulletText';
import { readLinkFacts } from './records/card/linkFacts';
import { extractItemLinks } from './records/reference/referenceGraph';
import {
  createMarkdownLink,
  findReferenceTrigger,
  replaceBoardLinkInText,
  splitReferenceSegments,
  stripReferenceUrls,
} from './records/reference/referenceText';
import { parseBrainDumpText, parseLeadingDatePhrase } from './records/task/captureParser';
import { applyEditedText } from './records/task/taskEdits';
import { getMarkdownShortcutEdit } from './references/editor/getMarkdownShortcutEdit';
import { linkOwnAddress } from './references/editor/linkOwnAddress';
import { formatDateDisplay, parseDateFromText } from './utils/dateUtils';
import { extractUrl, isLikelyImageUrl } from './utils/urlUtils';

const LENGTH = 100_000;
/** Whoever reads on to the end of the text from each of its places needs many times as long. */
const LIMIT_MS = 1000;

const card = (content: string): BoardItem => ({ id: 1, type: 'text', content });
/**
 * No modifier is held, so that the `Enter` added below counts as a plain one.
 */
const keys = { code: '', metaKey: false, ctrlKey: false, altKey: false, shiftKey: false };

const PIECES = [
  ...['[a](', '![a](', '[a](b "', '`a` [a](tavrin://task/1) ', '[', '[[', '`', '```', '~~~a'],
  ...['\\', '.', '!', '- ', '*a', '**', '__', '-', '1', 'a', 'a-', ' ', '\u3000', '\n  ', '>', '|'],
  ...['http://a', '//a.', '@', '/', '?', '\uD83C', '点', '\uE000'],
];

test.each<[string, (text: string) => unknown]>([
  ['shows references', splitReferenceSegments],
  ['finds links', (text) => extractItemLinks(card(text))],
  ['leads links elsewhere', (text) => replaceBoardLinkInText(text, 1, null)],
  ['names a link', (text) => createMarkdownLink(text, 'a')],
  ['names a pasted link', (text) => linkOwnAddress('/board/1', () => ({ title: text }))],
  ['searches without addresses', stripReferenceUrls],
  ['looks for what is being linked', (text) => findReferenceTrigger(text, text.length)],
  ['captures tasks', (text) => parseBrainDumpText(text)],
  ['captures what is spoken', (text) => parseBrainDumpText(text, parseLeadingDatePhrase)],
  ['captures tasks elsewhere', (text) => parseBrainDumpInput(text)],
  ['edits a task', (text) => applyEditedText({ id: 1, text: 'a' }, text)],
  ['reads a date', parseDateFromText],
  ['shows a date', formatDateDisplay],
  ['names a card', (text) => getBoardItemTitle(card(text))],
  ['reads pasted lists', normalizeBulletText],
  ['knows what a card links to', (text) => readLinkFacts(card(text))],
  ['cuts Markdown', splitMarkdown],
  ['ticks a line', (text) => toggleChecklistLine(card(text), 'a', false)],
  ['finds an address', extractUrl],
  ['knows a picture', isLikelyImageUrl],
  [
    'goes on with a list',
    (text) => getMarkdownShortcutEdit(text, text.length, text.length, { ...keys, key: 'Enter' }),
  ],
  [
    'exports',
    (text) =>
      buildMarkdownExport({ 'nefo-tasks': [{ text }], 'nefo-pasteboard': [{ content: text }] }),
  ],
])('the time that it takes grows with the text only: %s', (_work, run) => {
  // The beginnings put the same piece into other surroundings, such as an address, a list item
  // with an open link, or a code block. The first slow one is enough to list the piece.
  const slow = PIECES.filter((piece) =>
    ['', 'http://a/', '- [a](', '`', '```\n'].some((start) => {
      // `repeat` drops the fraction: a piece of 3 characters is repeated 33,333 times, which gives
      // 99,999. The `x` at the end differs from the repeated piece, so a pattern that needs the
      // run to reach the end fails only after reading it.
      const text = `${start}${piece.repeat(LENGTH / piece.length)}x`;
      const before = process.cpuUsage();
      run(text);
      // `cpuUsage` counts microseconds, so the limit of 1000 ms becomes 1,000,000. Unlike the time
      // on a clock, it doesn't grow while other processes are busy.
      return process.cpuUsage(before).user > LIMIT_MS * 1000;
    }),
  );
  expect(slow).toEqual([]);
});
