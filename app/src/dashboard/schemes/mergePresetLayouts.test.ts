import { expect, test } from 'vitest';
import { DEFAULT_LAYOUT } from '../../records/layout/defaultLayout';
import type { LayoutScheme } from '../../records/layout/layoutScheme';
import { mergePresetLayouts } from './mergePresetLayouts';
import { PRESET_LAYOUTS, type PresetLayout } from './presetLayouts';

const PRESETS = PRESET_LAYOUTS.map(({ id, layout }) => ({
  id,
  layout,
  name: `${id} of today`,
  description: 'For quiet days',
}));
const MINE = DEFAULT_LAYOUT.slice(0, 2);
const ALL = ['timeline', 'capture', 'sensation'];

const merge = (saved: unknown, deleted?: string[]) =>
  mergePresetLayouts(saved, PRESETS, DEFAULT_LAYOUT, deleted, 9);

test.each<[string, Partial<LayoutScheme>[], string[]]>([
  [
    'own schemes come first, the newest at the top',
    [
      { id: 'layout-1', name: 'Old', timestamp: 1 },
      { id: 'timeline', name: 'x', timestamp: 99 },
      { id: 'layout-2', name: 'New', timestamp: 2 },
    ],
    ['layout-2', 'layout-1', ...ALL],
  ],
  ['an old record is a preset by its name in any language', [{ name: '⏰ 时间线索' }], ALL],
  ['so is one whose name became its id', [{ id: 'Capture', name: 'Capture' }], ALL],
  ['a preset may be called by its id', [{ id: 'capture', name: 'capture' }], ALL],
  ['a preset keeps its place under its name of today', [{ name: 'capture of today' }], ALL],
  [
    'equal names are one scheme only where nothing else tells them apart',
    [
      { name: 'Mine' },
      { name: 'Mine' },
      { id: 'layout-1', name: 'Mine' },
      { id: 'layout-2', name: 'Mine' },
    ],
    ['Mine', 'layout-1', 'layout-2', ...ALL],
  ],
  [
    'a retired preset goes, but not what the user calls the same',
    [
      { name: '综合' },
      { id: 'Comprehensive', name: 'Comprehensive' },
      { id: 'layout-1', name: 'Comprehensive' },
    ],
    ['layout-1', ...ALL],
  ],
])('%s', (_rule, saved, ids) => {
  expect(merge(saved).map(({ id }) => id)).toEqual(ids);
});

test('a preset takes the layout, name and text of today, unless the user put a layout into it', () => {
  const old = { name: 'Old', description: 'Old', layout: MINE, timestamp: 1 };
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
  expect(capture?.layout?.find(({ id }) => id === 'brainDump')?.rowSpan).toBe(15);
});

test('a module that a preset does not know waits in it, hidden', () => {
  const [preset] = PRESETS;
  const layout = preset?.layout.filter(({ id }) => id !== 'calendar');
  const [merged] = mergePresetLayouts([], [{ ...preset, layout } as PresetLayout], DEFAULT_LAYOUT);
  expect(merged?.layout?.find(({ id }) => id === 'calendar')).toMatchObject({
    visible: false,
    rowSpan: 12,
  });
});

test('a deleted preset stays away, by its id or an old name, but a copy that is there stays', () => {
  const saved = [{ id: 'capture', name: 'x', timestamp: 1 }];
  expect(merge(saved, ['timeline', 'capture', 'sensation of today']).map(({ id }) => id)).toEqual([
    'capture',
  ]);
});
