import { isValidWidgetType, type WidgetType } from '../../bridge/widgets';

export function readWidgetType(query = location.search): WidgetType {
  const asked = new URLSearchParams(query).get('type');
  return isValidWidgetType(asked) ? asked : 'focus';
}

/** The id by which the desktop application identifies the window. */
export function readWidgetId(query = location.search): string | null {
  return new URLSearchParams(query).get('id');
}
