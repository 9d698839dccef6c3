import type { WidgetDescriptor, WidgetType } from '../../src/bridge/widgets';
import { createWidgetDescriptor } from './widget-config';
import { compareTimes } from './widget-layout-memory';

/**
 * Reads the stored widgets and leaves out damaged entries. Of each kind, only the one that was used
 * last remains.
 */
export function readStoredWidgets(stored: unknown, now: string): WidgetDescriptor[] {
  const widgets = new Map<WidgetType, WidgetDescriptor>();
  for (const widget of Array.isArray(stored) ? stored.flatMap(read) : []) {
    const other = widgets.get(widget.type);
    if (!other || widget.lastActiveAt >= other.lastActiveAt) widgets.set(widget.type, widget);
  }
  // Two windows with one id could not be told apart.
  return [...new Map([...widgets.values()].map((widget) => [widget.id, widget])).values()];

  function read(entry: unknown): WidgetDescriptor[] {
    try {
      return [createWidgetDescriptor(Object(entry), now)];
    } catch {
      return [];
    }
  }
}

/** The widget that was idle for longest comes first. */
export const compareActivity = (one: WidgetDescriptor, other: WidgetDescriptor): number =>
  compareTimes(one.lastActiveAt, other.lastActiveAt) ||
  compareTimes(one.createdAt, other.createdAt);
