/** The modules that can be opened in a small window of their own. */
export const WIDGET_TYPES = ['focus', 'brainDump', 'board', 'calendar', 'notes'] as const;

export type WidgetType = (typeof WIDGET_TYPES)[number];

export function isValidWidgetType(type: unknown): type is WidgetType {
  return WIDGET_TYPES.some((known) => known === type);
}

/** Without `x` and `y`, the system chooses the position. */
export type WidgetBounds = { x?: number; y?: number; width: number; height: number };

/** What the desktop application stores about a widget, even while its window is closed. */
export type WidgetDescriptor = {
  id: string;
  type: WidgetType;
  bounds: WidgetBounds;
  pinned: boolean;
  visible: boolean;
  fullScreen: boolean;
  /** The times are in ISO format. */
  lastActiveAt: string;
  createdAt: string;
  updatedAt: string;
};

export type ListedWidget = WidgetDescriptor & { isOpen: boolean };

/** How a new widget opens. Missing values are taken from the last widget of that type. */
export type WidgetWish = {
  bounds?: Partial<WidgetBounds>;
  pinned?: boolean;
  fullScreen?: boolean;
};
