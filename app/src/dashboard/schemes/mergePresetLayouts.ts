import type { Layout } from '../../records/layout/layoutItems';
import { type LayoutScheme, readSchemes } from '../../records/layout/layoutScheme';
import type { PresetLayout } from './presetLayouts';

/** Puts the presets of today among the saved schemes, whatever language or version wrote those. */
export function mergePresetLayouts(
  saved: unknown,
  presets: readonly PresetLayout[],
  defaultLayout: Layout,
  deletedPresets: readonly string[] = [],
  now = Date.now(),
): LayoutScheme[] {
  const copies = new Map<string, LayoutScheme>();
  const own = new Map<string, LayoutScheme>();
  for (const scheme of readSchemes(saved)) {
    const presetId = findPresetId(scheme, presets);
    if (presetId === undefined) {
      if (!own.has(scheme.id) && !isRetired(scheme)) own.set(scheme.id, scheme);
    } else if (
      !copies.has(presetId) ||
      (scheme.userModified && !copies.get(presetId)?.userModified)
    ) {
      copies.set(presetId, scheme);
    }
  }

  const offered = presets.flatMap(({ id, name, description, layout }): LayoutScheme[] => {
    const copy = copies.get(id);
    if (copy?.userModified) return [{ ...copy, id, name, description }];
    if (!copy && [id, name].some((word) => deletedPresets.includes(word))) return [];
    const complete = completeLayout(layout, defaultLayout);
    const timestamp = copy?.timestamp || now;
    return [{ ...copy, id, name, description, layout: complete, timestamp }];
  });
  return [...sortByNewest([...own.values()]), ...sortByNewest(offered)];
}

export function sortByNewest(schemes: readonly LayoutScheme[]): LayoutScheme[] {
  return schemes.toSorted((a, b) => b.timestamp - a.timestamp);
}

/** Every module has a card, so that a hidden one can be shown again. */
function completeLayout(layout: Layout, defaultLayout: Layout): Layout {
  return defaultLayout.map((card) => ({
    ...card,
    visible: false,
    ...layout.find(({ id }) => id === card.id),
  }));
}

/** Before schemes had ids, a preset was known by its name alone, which could then become its id. */
function findPresetId({ id, name }: LayoutScheme, presets: readonly PresetLayout[]) {
  const isNamed = id === name;
  return presets.find(
    (preset) =>
      preset.id === id ||
      (isNamed && (preset.name === name || LEGACY_NAMES[preset.id]?.includes(name))),
  )?.id;
}

/** The user may have given one of the old names to a layout of their own. */
function isRetired({ id, name }: LayoutScheme) {
  return RETIRED_NAMES.includes(name) && !/^layout-\d+$/.test(id);
}

const LEGACY_NAMES: Record<string, string[]> = {
  timeline: ['Timeline', '时间轴', 'Time Flow', '⏰ Timeline', '⏰ 时间线索', '时间线索'],
  capture: ['Inbox Zero', '快速捕获', 'Capture', '📥 Inbox Zero', '📥 深度捕捉', '深度捕捉'],
  sensation: ['Regulation', '感官调节', 'Sensation', '🧘 Regulation', '🧘 感官调节'],
};

const RETIRED_NAMES = ['Comprehensive', '综合', 'Comprehensive Mode', '🌏 综合'];
