/*
 * Checks that changes are grouped by their badges and that the groups are ranked by kind.
 */
import { expect, test } from 'vitest';
import type { ReleaseNoteItem } from '../../records/releaseNotes';
import { groupChangelogItems } from './groupChangelogItems';

test('changes of the same kind, module and platform are grouped, beginning with new features', () => {
  const items: ReleaseNoteItem[] = [
    { text: 'Thanks.' },
    { type: 'fix', text: 'Keeps tabs.' },
    { type: 'other' as 'fix', text: 'Sends greetings.' },
    { type: 'feature', module: 'Board', text: 'Drops files.' },
    { type: 'improvement', text: 'Loads faster.' },
    { type: 'fix', platform: 'mac', text: 'Wakes up.' },
    { type: 'feature', text: 'Speaks English.' },
    { type: 'fix', text: 'Keeps time.' },
    { type: 'feature', module: 'Board', text: 'Shows films.' },
  ];
  const groups = groupChangelogItems(items).map((group) => group.items.map(({ text }) => text));
  // Equal ranks keep the order in which they first appeared, so "Board" precedes the feature
  // without a module. "Thanks." and "Sends greetings." both rank last but stay apart, since a
  // missing type and an unknown one give different keys.
  expect(groups).toEqual([
    ['Drops files.', 'Shows films.'],
    ['Speaks English.'],
    ['Loads faster.'],
    ['Keeps tabs.', 'Keeps time.'],
    ['Wakes up.'],
    ['Thanks.'],
    ['Sends greetings.'],
  ]);
});
