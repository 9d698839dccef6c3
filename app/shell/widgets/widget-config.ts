import {
  isValidWidgetType,
  type WidgetBounds,
  type WidgetDescriptor,
  type WidgetType,
} from '../../src/bridge/widgets';
import { clamp } from '../../src/utils/clamp';
import { isRecord } from '../../src/utils/isRecord';
import { roundStored } from '../files/round-stored';
import type { Size } from '../runtime/desktopRuntime';

export const MAX_WIDGET_WINDOWS = 6;
export const MIN_WIDTH = 240;
export const MIN_HEIGHT = 160;

/** Programs that read the widget snapshot learn from this list what a widget can do. */
export const WIDGET_SUPPORTED_ACTIONS = [
  'WIDGET_ACTION_START_TIMER',
  'WIDGET_ACTION_STOP_TIMER',
  'WIDGET_ACTION_ADD_TASK',
  'WIDGET_ACTION_ADD_BOARD_ITEM',
  'WIDGET_ACTION_OPEN_MAIN_APP',
] as const;

/** The sizes that the same modules have on the dashboard. */
export const DEFAULT_WIDGET_BOUNDS: Record<WidgetType, Size> = {
  focus: { width: 283, height: 408 },
  brainDump: { width: 589, height: 552 },
  board: { width: 896, height: 744 },
  calendar: { width: 589, height: 552 },
  notes: { width: 436, height: 552 },
};

export function parseWidgetTypeFromPayload(payload: unknown): WidgetType | null {
  const type = isRecord(payload) ? payload.type : null;
  return isValidWidgetType(type) ? type : null;
}

/** Reads the bounds of a widget. Missing and invalid numbers come from the fallback. */
export function sanitizeBounds(
  bounds: unknown,
  fallbackBounds: unknown = { width: 320, height: 240 },
): WidgetBounds {
  const own = isRecord(bounds) ? bounds : {};
  const fallback = isRecord(fallbackBounds) ? fallbackBounds : {};
  const x = roundStored(own.x) ?? roundStored(fallback.x);
  const y = roundStored(own.y) ?? roundStored(fallback.y);
  return {
    ...(x !== undefined && { x }),
    ...(y !== undefined && { y }),
    width: clamp(roundStored(own.width) ?? roundStored(fallback.width) ?? 320, MIN_WIDTH, 2000),
    height: clamp(roundStored(own.height) ?? roundStored(fallback.height) ?? 240, MIN_HEIGHT, 1600),
  };
}

/** Completes the record of a widget. Throws if its id or type is invalid. */
export function createWidgetDescriptor(
  { id, type, bounds, pinned, visible, fullScreen, ...times }: DescriptorFields,
  now: string,
): WidgetDescriptor {
  if (typeof id !== 'string' || !id) throw new Error('invalid_widget_id');
  if (!isValidWidgetType(type)) throw new Error('invalid_widget_type');
  const updatedAt = readTime(times.updatedAt) ?? now;
  return {
    id,
    type,
    bounds: sanitizeBounds(bounds, DEFAULT_WIDGET_BOUNDS[type]),
    pinned: pinned === undefined || Boolean(pinned),
    visible: visible === undefined || Boolean(visible),
    fullScreen: Boolean(fullScreen),
    lastActiveAt: readTime(times.lastActiveAt) ?? updatedAt,
    createdAt: readTime(times.createdAt) ?? now,
    updatedAt,
  };
}

/** The fields of a widget as a file or a page gives them. */
type DescriptorFields = { [Field in keyof WidgetDescriptor]?: unknown };

export const readTime = (value: unknown) =>
  typeof value === 'string' && value ? value : undefined;
