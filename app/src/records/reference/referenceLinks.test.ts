/*
 * Checks that addresses lead to the right card or task, and that built links can be read back. The
 * first table passes the app's own origin, which decides whether an otherwise unknown host is
 * accepted. The later tests build links from awkward ids and parse them without that origin.
 */
import { expect, test } from 'vitest';
import {
  getBoardIdFromLocation,
  getBoardItemAppUrl,
  getTaskAppUrl,
  parseBoardReferenceUrl,
  parseReferenceUrl,
  parseTaskReferenceUrl,
  type ReferenceTarget,
} from './referenceLinks';
import { buildBoardPermalink, buildTaskPermalink } from './tavrin-permalinks';

const board = (sourceId: string): ReferenceTarget => ({ kind: 'board', sourceId });
const task = (sourceId: string): ReferenceTarget => ({ kind: 'task', sourceId });

// The origin must match with its port, so `tasks.home` without 3000 gives null, while localhost is
// accepted on another port. Ids are decoded once, so `%34%32` becomes 42, and a malformed escape
// such as `%zz` gives null instead of throwing.
test.each<[string, ReferenceTarget | null]>([
  ['tavrin://board/%34%32', board('42')],
  ['tavrin://board/42/?from=chat#end', board('42')],
  ['tavrin://board/%zz', null],
  ['tavrin://board/4/2', null],
  ['tavrin://board:80/42', null],
  ['tavrin://me@board/42', null],
  ['tavrin://Board/42', null],
  [' tavrin://task/it%27s/ ', task("it's")],
  ['tavrin://task/7?from=chat', null],
  ['tavrin://task/', null],
  ['board/55', board('55')],
  ['55', null],
  ['http://tasks.home:3000/board/a%20b/', board('a b')],
  ['http://me@tasks.home:3000/board/7', board('7')],
  ['http://tasks.home:3000/brain-dump/?task=12', task('12')],
  ['http://me@tasks.home:3000/brain-dump?task=12', null],
  ['http://tasks.home/board/7', null],
  ['http://localhost:4173/brain-dump?task=12', task('12')],
  ['https://127.0.0.1/board/7', board('7')],
  ['http://[::1]:8080/brain-dump?task=12', task('12')],
  ['/brain-dump?task=', null],
  ['https://www.tavrin.example:8443/board/7', board('7')],
  ['https://elsewhere.example/board/7', null],
  ['http://[', null],
  ['  ', null],
])('%s leads to %o', (address, target) => {
  expect(parseReferenceUrl(address, { origin: 'http://tasks.home:3000' })).toEqual(target);
});

// These ids contain characters that separate the parts of an address, so they must be escaped when
// a link is built.
test.each([7, "it's (1)", 'a/b?c#d%20 e&f+g'])('the id %j survives every kind of link', (id) => {
  const page = { origin: 'file://' };
  const boardPage = buildBoardPermalink(id, page);
  for (const address of [getBoardItemAppUrl(id), boardPage]) {
    expect(parseBoardReferenceUrl(address)).toBe(String(id));
    expect(parseTaskReferenceUrl(address)).toBeNull();
  }
  for (const address of [getTaskAppUrl(id), buildTaskPermalink(id, page)]) {
    // A space or bracket would end the address early inside a `[title](address)` link.
    expect(address).toMatch(/^[^\s()]+$/);
    expect(parseTaskReferenceUrl(address)).toBe(String(id));
  }
  expect(getBoardIdFromLocation(new URL(boardPage))).toBe(String(id));
});

// `encodeURIComponent` throws on half a surrogate pair, so the stray half has to become U+FFFD
// first. The id read back therefore differs from the one given.
test('an id with half an emoji still gives a valid link', () => {
  for (const link of [getBoardItemAppUrl, getTaskAppUrl, buildBoardPermalink, buildTaskPermalink]) {
    expect(parseReferenceUrl(link('7\uD83C'))?.sourceId).toBe('7\uFFFD');
  }
});
