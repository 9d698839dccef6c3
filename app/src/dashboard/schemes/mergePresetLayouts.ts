import type { Layout } from '../../records/layout/layoutItems';
import { type LayoutScheme, readSchemes } from '../../records/layout/layoutScheme';
import type { PresetLayout } from './presetLayouts';

/**
 * Brings the presets among the saved schemes up to date, even if another language or an older version
 * saved them, and adds the missing ones.
 */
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

/** Adds a hidden card for each module that the layout lacks, so that the user can show it. */
function completeLayout(layout: Layout, defaultLayout: Layout): Layout {
  return defaultLayout.map((card) => ({
    ...card,
    visible: false,
    ...layout.find(({ id }) => id === card.id),
  }));
}

/**
 * Before schemes had ids, presets were recognised by their names, and a later version could take the
 * name as the id.
 */
function findPresetId({ id, name }: LayoutScheme, presets: readonly PresetLayout[]) {
  const isNamed = id === name;
  return presets.find(
    (preset) =>
      preset.id === id ||
      (isNamed && (preset.name === name || LEGACY_NAMES[preset.id]?.includes(name))),
  )?.id;
}

/**
 * Whether this is a preset that Tavrin no longer brings. A layout of the user's own may have the same
 * name, but its id begins with `layout-`.
 */
function isRetired({ id, name }: LayoutScheme) {
  return RETIRED_NAMES.includes(name) && !/^layout-\d+$/.test(id);
}

const LEGACY_NAMES: Record<string, string[]> = {
  timeline: ['Timeline', '时间轴', 'Time Flow', '⏰ Timeline', '⏰ 时间线索', '时间线索'],
  capture: ['Inbox Zero', '快速捕获', 'Capture', '📥 Inbox Zero', '📥 深度捕捉', '深度捕捉'],
  sensation: ['Regulation', '感官调节', 'Sensation', '🧘 Regulation', '🧘 感官调节'],
};

const RETIRED_NAMES = ['Comprehensive', '综合', 'Comprehensive Mode', '🌏 综合'];
