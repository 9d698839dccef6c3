/** The names by which stored layouts know the modules. */
export type ModuleId =
  'timer' | 'brainDump' | 'neuroMenu' | 'cycle' | 'noise' | 'breath' | 'pasteboard' | 'calendar';

/** One module's card on the dashboard's grid. */
export type LayoutItem = {
  id: ModuleId;
  /** Older layouts name the module's component too; nothing reads it. */
  component?: string;
  /** Of six columns, and of rows 24 px high. */
  colSpan: number;
  rowSpan: number;
  order: number;
  visible: boolean;
  zenVisible: boolean;
  /** Of two devices' copies of a card the newer one stays. */
  updatedAt?: string;
};

export type Layout = readonly LayoutItem[];
