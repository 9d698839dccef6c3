/**
 * The names of the modules in stored layouts. With a new one, the compiler finds what else a module needs,
 * except its card in `DEFAULT_LAYOUT`.
 */
export type ModuleId =
  'timer' | 'brainDump' | 'neuroMenu' | 'cycle' | 'noise' | 'breath' | 'pasteboard' | 'calendar';

/** The card of a module on the dashboard. */
export type LayoutItem = {
  id: ModuleId;
  /** The name of the module's component. Older versions stored it, and nothing reads it. */
  component?: string;
  /** The width in columns, of which the grid has six, and below it the height in rows of 24 px. */
  colSpan: number;
  rowSpan: number;
  order: number;
  visible: boolean;
  zenVisible: boolean;
  /** When two devices have changed a card, the newer one is kept. */
  updatedAt?: string;
};

export type Layout = readonly LayoutItem[];
