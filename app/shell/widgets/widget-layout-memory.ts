import {
  isValidWidgetType,
  type WidgetBounds,
  type WidgetDescriptor,
  type WidgetType,
} from '../../src/bridge/widgets';
import { isRecord } from '../../src/utils/isRecord';
import type { Rectangle } from '../runtime/desktopRuntime';
import { DEFAULT_WIDGET_BOUNDS, readTime, sanitizeBounds } from './widget-config';

/** How the last windows of each kind stood, so that the next one opens where the user wants it. */
export type WidgetLayoutMemory = { [Type in WidgetType]?: TypeMemory };
type TypeMemory = { layouts: readonly LayoutEntry[]; updatedAt: string };

/** The state in which a new window opens. */
type WidgetState = Pick<WidgetDescriptor, 'bounds' | 'pinned' | 'visible' | 'fullScreen'>;
type LayoutEntry = WidgetState & {
  /** The id of the widget that stood there. */
  sourceId: string | null;
  updatedAt: string;
  lastActiveAt: string;
};

const MAX_LAYOUT_MEMORY_PER_TYPE = 8;

export function readLayoutMemory(stored: unknown, now: string): WidgetLayoutMemory {
  if (!isRecord(stored)) return {};
  const memory: WidgetLayoutMemory = {};
  for (const [type, value] of Object.entries(stored)) {
    if (!isValidWidgetType(type)) continue;
    const own = isRecord(value) ? value : {};
    const entries = getEntries(own).map((entry) => readEntry(entry, type, now));
    memory[type] = { layouts: keepNewest(entries), updatedAt: readTime(own.updatedAt) ?? now };
  }
  return memory;
}

export function rememberWidgetState(
  memory: WidgetLayoutMemory,
  widget: WidgetDescriptor,
  now: string,
): WidgetLayoutMemory {
  const { id, type, bounds, pinned, visible, fullScreen, lastActiveAt } = widget;
  const layouts = [...(memory[type]?.layouts ?? [])];
  const entry = {
    sourceId: id,
    bounds: sanitizeBounds(bounds, DEFAULT_WIDGET_BOUNDS[type]),
    pinned,
    visible,
    fullScreen,
    updatedAt: now,
    lastActiveAt,
  };
  layouts.splice(findPlace(layouts, id), 1, entry);
  return { ...memory, [type]: { layouts: keepNewest(layouts), updatedAt: now } };
}

/** The state for a new widget: the last remembered one whose place is free, or the newest if none is free. */
export function getRememberedStateForType(
  memory: WidgetLayoutMemory,
  type: WidgetType,
  fallback: Pick<WidgetState, 'bounds' | 'pinned'>,
  widgets: readonly WidgetDescriptor[],
): WidgetState {
  const readBounds = ({ bounds }: { bounds: WidgetBounds }) =>
    sanitizeBounds(bounds, fallback.bounds);
  const taken = widgets.filter((widget) => widget.type === type).map(readBounds);
  const isFree = (entry: LayoutEntry) =>
    !taken.some((bounds) => isSamePlace(bounds, readBounds(entry)));
  const layouts = memory[type]?.layouts ?? [];
  const entry = layouts.find(isFree) ?? layouts[0];
  if (!entry) return { ...fallback, visible: true, fullScreen: false };
  const { pinned, visible, fullScreen } = entry;
  return { bounds: readBounds(entry), pinned, visible, fullScreen };
}

/** Pins all remembered layouts, or none, so that the user's choice also holds for widgets that open later. */
export function pinRememberedLayouts(
  memory: WidgetLayoutMemory,
  pinned: boolean,
  now: string,
): WidgetLayoutMemory {
  const types = Object.entries(memory).map(([type, { layouts }]) => [
    type,
    { layouts: layouts.map((entry) => ({ ...entry, pinned })), updatedAt: now },
  ]);
  return Object.fromEntries(types);
}

/**
 * The place of a widget that was never open: near the lower right corner, and further up and left
 * for each open window.
 */
export function buildInitialBounds(
  type: WidgetType,
  workArea: Rectangle,
  openWindows: number,
): Rectangle {
  const size = DEFAULT_WIDGET_BOUNDS[type];
  const width = Math.min(size.width, Math.max(320, workArea.width - 2 * MARGIN));
  const height = Math.min(size.height, Math.max(240, workArea.height - 2 * MARGIN));
  const offset = STEP * openWindows;
  const x = workArea.width - width - STEP - offset;
  const y = workArea.height - height - 2 * STEP - offset;
  return {
    x: workArea.x + Math.max(MARGIN, x),
    y: workArea.y + Math.max(MARGIN, y),
    width,
    height,
  };
}

const MARGIN = 16;
const STEP = 24;

/** Older versions remembered one layout for each kind, without a list. */
function getEntries(memory: Record<string, unknown>): unknown[] {
  if (Array.isArray(memory.layouts)) return memory.layouts;
  return memory.bounds ? [memory] : [];
}

function readEntry(value: unknown, type: WidgetType, now: string): LayoutEntry {
  const entry = isRecord(value) ? value : {};
  const updatedAt = readTime(entry.updatedAt) ?? now;
  return {
    sourceId: typeof entry.sourceId === 'string' ? entry.sourceId : null,
    bounds: sanitizeBounds(entry.bounds, DEFAULT_WIDGET_BOUNDS[type]),
    pinned: Boolean(entry.pinned),
    visible: entry.visible === undefined || Boolean(entry.visible),
    fullScreen: Boolean(entry.fullScreen),
    updatedAt,
    lastActiveAt: readTime(entry.lastActiveAt) ?? updatedAt,
  };
}

/**
 * The index at which the widget's entry is stored. Each widget has one. Once the list is full, a
 * new one replaces the oldest.
 */
function findPlace(layouts: readonly LayoutEntry[], id: string): number {
  const own = layouts.findIndex(({ sourceId }) => sourceId === id);
  if (own >= 0 || layouts.length < MAX_LAYOUT_MEMORY_PER_TYPE)
    return own < 0 ? layouts.length : own;
  const times = layouts.map(({ updatedAt }) => updatedAt);
  return times.indexOf([...times].sort()[0] ?? '');
}

const keepNewest = (layouts: readonly LayoutEntry[]) =>
  [...layouts]
    .sort((one, other) => compareTimes(other.lastActiveAt, one.lastActiveAt))
    .slice(0, MAX_LAYOUT_MEMORY_PER_TYPE);

/** Compares two times in ISO format. In a damaged file, they may be any texts. */
export const compareTimes = (one: string, other: string) =>
  Number(one > other) - Number(one < other);

const isSamePlace = (one: WidgetBounds, other: WidgetBounds) =>
  (['x', 'y', 'width', 'height'] as const).every((side) => one[side] === other[side]);
