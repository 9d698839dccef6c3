/*
 * Checks how `mergePresetLayouts` tells the user's own schemes from presets and retired presets,
 * and what it refreshes in a preset. The table compares only ids, which show both the records that
 * survive and their order; the later tests look at names, layouts and deletions.
 */
import { expect, test } from 'vitest';
import { DEFAULT_LAYOUT } from '../../records/layout/defaultLayout';
import type { LayoutScheme } from '../../records/layout/layoutScheme';
import { mergePresetLayouts } from './mergePresetLayouts';
import { PRESET_LAYOUTS, type PresetLayout } from './presetLayouts';

/**
 * These names differ from the ids and from the older names of the presets, so a refreshed name can
 * be told from a saved one.
 */
const PRESETS = PRESET_LAYOUTS.map(({ id, layout }) => ({
  id,
  layout,
  name: `${id} of today`,
  description: 'For quiet days',
}));
/**
 * Two cards are fewer than a preset has, so a layout that was kept can be told from one that was
 * rebuilt.
 */
const MINE = DEFAULT_LAYOUT.slice(0, 2);
/**
 * Presets that are added get the same time, and a stable sort leaves them in this order.
 */
const ALL = ['timeline', 'capture', 'sensation'];

/**
 * The fixed time 9 makes added presets recognisable by their `timestamp`.
 */
const merge = (saved: unknown, deleted?: string[]) =>
  mergePresetLayouts(saved, PRESETS, DEFAULT_LAYOUT, deleted, 9);

test.each<[string, Partial<LayoutScheme>[], string[]]>([
  [
    'the user’s own schemes come first, beginning with the newest',
    [
      { id: 'layout-1', name: 'Old', timestamp: 1 },
      { id: 'timeline', name: 'x', timestamp: 99 },
      { id: 'layout-2', name: 'New', timestamp: 2 },
    ],
    ['layout-2', 'layout-1', ...ALL],
  ],
  [
    'a record without an id is a preset if it has a preset’s name in any language',
    [{ name: '⏰ 时间线索' }],
    ALL,
  ],
  ['a record whose id is its name is a preset, too', [{ id: 'Capture', name: 'Capture' }], ALL],
  ['a preset is recognised by its id', [{ id: 'capture', name: 'capture' }], ALL],
  [
    'a record with the present name of a preset is that preset',
    [{ name: 'capture of today' }],
    ALL,
  ],
  [
    'schemes with equal names are one scheme only if they have no ids',
    [
      { name: 'Mine' },
      { name: 'Mine' },
      { id: 'layout-1', name: 'Mine' },
      { id: 'layout-2', name: 'Mine' },
    ],
    ['Mine', 'layout-1', 'layout-2', ...ALL],
  ],
  [
    'a retired preset is removed, but not a layout of the user’s own with the same name',
    [
      { name: '综合' },
      { id: 'Comprehensive', name: 'Comprehensive' },
      { id: 'layout-1', name: 'Comprehensive' },
    ],
    ['layout-1', ...ALL],
  ],
])('%s', (_rule, saved, ids) => {
  // A record saved without an id appears here with its name as the id, hence `Mine` among the
  // expected ids.
  expect(merge(saved).map(({ id }) => id)).toEqual(ids);
});

test('a preset gets its present name, text and layout, but a layout that the user saved into it stays', () => {
  const old = { name: 'Old', description: 'Old', layout: MINE, timestamp: 1 };
  // Two records claim `timeline`, and the one with `userModified` must win although it comes
  // second. The filter drops `sensation`, which is added with time 9.
  const [timeline, capture] = merge([
    { ...old, id: 'timeline' },
    { ...old, id: 'timeline', userModified: true },
    { ...old, id: 'capture' },
  ]).filter(({ timestamp }) => timestamp === 1);
  const [today, captureToday] = PRESETS;

  expect(timeline).toMatchObject({
    name: today?.name,
    description: 'For quiet days',
    layout: MINE,
  });
  expect(capture?.name).toBe(captureToday?.name);
  // The `capture` preset gives `brainDump` 15 rows, so this shows that the saved layout was
  // replaced.
  expect(capture?.layout?.find(({ id }) => id === 'brainDump')?.rowSpan).toBe(15);
});

// The preset loses its `calendar` card, which must come back from the default layout, hidden but
// with its default size.
test('a preset holds the modules that it does not mention as hidden cards', () => {
  const [preset] = PRESETS;
  const layout = preset?.layout.filter(({ id }) => id !== 'calendar');
  const [merged] = mergePresetLayouts([], [{ ...preset, layout } as PresetLayout], DEFAULT_LAYOUT);
  expect(merged?.layout?.find(({ id }) => id === 'calendar')).toMatchObject({
    visible: false,
    rowSpan: 12,
  });
});

// Deleted presets may be listed by id or by name, as `sensation of today` shows. `capture` is
// listed too, but its saved copy keeps it.
test('a deleted preset is not added again, but a saved copy of it stays', () => {
  const saved = [{ id: 'capture', name: 'x', timestamp: 1 }];
  expect(merge(saved, ['timeline', 'capture', 'sensation of today']).map(({ id }) => id)).toEqual([
    'capture',
  ]);
});
