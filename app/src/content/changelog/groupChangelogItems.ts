import type { ReleaseNoteItem } from '../../records/releaseNotes';

type ChangelogGroup = Pick<ReleaseNoteItem, 'type' | 'module' | 'platform'> & {
  key: string;
  items: ReleaseNoteItem[];
};

/** The kinds of changes that have a badge, in the order in which they are shown. */
export const RELEASE_ITEM_TYPES: readonly ReleaseNoteItem['type'][] = [
  'feature',
  'improvement',
  'fix',
];

/** Groups the changes that have the same badges. */
export function groupChangelogItems(items: readonly ReleaseNoteItem[]): ChangelogGroup[] {
  const groups = new Map<string, ChangelogGroup>();
  for (const item of items) {
    const { type, module, platform } = item;
    const key = JSON.stringify([type ?? '', module ?? '', platform ?? '']);
    const group = groups.get(key) ?? { key, type, module, platform, items: [] };
    group.items.push(item);
    groups.set(key, group);
  }
  return [...groups.values()].sort((a, b) => rankOf(a) - rankOf(b));
}

function rankOf({ type }: ChangelogGroup): number {
  const place = RELEASE_ITEM_TYPES.indexOf(type);
  return place < 0 ? RELEASE_ITEM_TYPES.length : place;
}
