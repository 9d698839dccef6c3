const TYPES = ['focus', 'brainDump', 'board', 'calendar', 'notes'] as const;

export type WidgetType = (typeof TYPES)[number];

export function readWidgetType(query = location.search): WidgetType {
  const asked = new URLSearchParams(query).get('type');
  return TYPES.find((type) => type === asked) ?? 'focus';
}

/** By which the shell knows the window. */
export function readWidgetId(query = location.search): string | null {
  return new URLSearchParams(query).get('id');
}
