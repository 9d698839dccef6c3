/*
 * Defines the built-in layouts as short tuples and expands them into full cards once, when the
 * module loads. `translatePresets` adds the texts for a language on each call, while the layouts
 * themselves are shared between calls.
 */
import type { TFunction } from 'i18next';
import type { Layout, ModuleId } from '../../records/layout/layoutItems';

/** A layout that comes with Tavrin, named in the user's language. */
export type PresetLayout = { id: string; name: string; description: string; layout: Layout };

/**
 * Without the last entry the card is hidden; `shown` displays it outside zen mode only, and `zen`
 * in both.
 */
type Card = [id: ModuleId, colSpan: number, rowSpan: number, shown?: 'shown' | 'zen'];

/**
 * Saved schemes are matched to presets by these ids, so changing one would cut existing copies off
 * from their preset.
 */
export const PRESET_LAYOUTS = [
  {
    id: 'timeline',
    layout: layOut([
      ['timer', 2, 9, 'zen'],
      ['brainDump', 4, 12, 'zen'],
      ['calendar', 4, 12, 'shown'],
      ['cycle', 2, 14, 'shown'],
      ['neuroMenu', 4, 9],
      ['pasteboard', 4, 9],
      ['noise', 2, 3],
      ['breath', 2, 6],
    ]),
  },
  {
    id: 'capture',
    layout: layOut([
      ['timer', 2, 9, 'zen'],
      ['brainDump', 4, 15, 'zen'],
      ['pasteboard', 6, 12, 'shown'],
      ['calendar', 2, 12],
      ['noise', 2, 3],
      ['cycle', 2, 14],
      ['neuroMenu', 4, 9],
      ['breath', 2, 6],
    ]),
  },
  {
    id: 'sensation',
    layout: layOut([
      ['timer', 2, 9, 'zen'],
      ['brainDump', 4, 9, 'zen'],
      ['cycle', 2, 14, 'shown'],
      ['neuroMenu', 4, 9, 'shown'],
      ['breath', 3, 6, 'shown'],
      ['noise', 3, 3, 'shown'],
      ['calendar', 2, 12],
      ['pasteboard', 4, 9],
    ]),
  },
] as const;

export function translatePresets(t: TFunction): PresetLayout[] {
  return PRESET_LAYOUTS.map(({ id, layout }) => ({
    id,
    name: t(`layouts.presets.${id}.name`),
    description: t(`layouts.presets.${id}.description`),
    layout,
  }));
}

/**
 * The place in the list becomes the order. In `timeline`, `brainDump` at index 1 gets order 1 and
 * is visible in both modes, while `noise` at index 6 gets order 6 and is hidden in both.
 */
function layOut(cards: Card[]): Layout {
  return cards.map(([id, colSpan, rowSpan, shown], order) => ({
    id,
    colSpan,
    rowSpan,
    order,
    visible: shown !== undefined,
    zenVisible: shown === 'zen',
  }));
}
