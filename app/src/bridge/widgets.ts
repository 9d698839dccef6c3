/** The modules that have a small window of their own. */
export const WIDGET_TYPES = ['focus', 'brainDump', 'board', 'calendar', 'notes'] as const;

export type WidgetType = (typeof WIDGET_TYPES)[number];

export function isValidWidgetType(type: unknown): type is WidgetType {
  return WIDGET_TYPES.some((known) => known === type);
}

/** Without a position, the platform chooses one. */
export type WidgetBounds = { x?: number; y?: number; width: number; height: number };

/** What the shell remembers of a widget, also while its window is closed. */
export type WidgetDescriptor = {
  id: string;
  type: WidgetType;
  bounds: WidgetBounds;
  pinned: boolean;
  visible: boolean;
  fullScreen: boolean;
  /** All three are ISO times. */
  lastActiveAt: string;
  createdAt: string;
  updatedAt: string;
};

export type ListedWidget = WidgetDescriptor & { isOpen: boolean };

/** How a new widget is to open. What is missing comes from the last one of its kind. */
export type WidgetWish = {
  bounds?: Partial<WidgetBounds>;
  pinned?: boolean;
  fullScreen?: boolean;
};
