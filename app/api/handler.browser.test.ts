import { expect, test } from 'vitest';
import type { LinkMetadata } from '../src/records/card/linkMetadata';
import { fetchResolvedLinkMetadata } from '../src/references/link-metadata/fetchBoardLinkMetadata';

test.each<[string, LinkMetadata]>([
  ['https://a.example/tea-time', { title: 'tea time (a.example)', isFetched: true }],
  ['https://a.example/gone', { isFetched: false, failureReason: 'not_found' }],
  ['https://youtu.be/dQw4w9WgXcQ', { title: 'How to repot a fern', isFetched: true }],
  ['https://b23.tv/fern', { title: 'How to repot a fern', isFetched: true }],
  ['https://music.163.com/#/song?id=5', { title: 'Rain on the roof', artist: 'The Gardeners' }],
  ['https://163cn.tv/rain', { title: 'Rain on the roof', netEaseInfo: { id: '5', type: 2 } }],
  ['https://www.xiaohongshu.com/explore/cake', { isFetched: true }],
  ['https://www.xiachufang.com/recipe/5/', { isFetched: true }],
])('the web service finds the metadata for a card with %s', async (link, expected) => {
  expect(await fetchResolvedLinkMetadata(link)).toMatchObject(expected);
});
