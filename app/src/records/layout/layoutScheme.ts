import { isRecord } from '../../utils/isRecord';
import { aFlag, aNumber, aText, readFields } from '../read/readFields';
import { readList } from '../read/readList';
import { DEFAULT_LAYOUT } from './defaultLayout';
import type { Layout } from './layoutItems';
import { readLayout, repairLayout } from './repairLayout';

/** A layout that is kept under a name. */
export type LayoutScheme = {
  /** `layout-` and the time for what the user saved, else the id of a preset. */
  id: string;
  name: string;
  /** Only presets have one. */
  description?: string;
  layout: Layout;
  /** Of the last change: lists begin with the newest. */
  timestamp: number;
  /** The same moment in the form by which two devices find the newer copy. */
  updatedAt?: string;
  /** The user has put a layout into this preset, which no update takes away. */
  userModified?: boolean;
};

export const readSchemes = (stored: unknown): readonly LayoutScheme[] =>
  readList(Array.isArray(stored) ? stored : [], readScheme);

function readScheme(stored: unknown): LayoutScheme | undefined {
  if (!isRecord(stored) || !Object.keys(stored).length) return;
  const scheme = readFields<Partial<LayoutScheme>>(stored, FIELDS);
  const { name = '', timestamp = 0, layout = DEFAULT_LAYOUT } = scheme;
  // Older records have none.
  const id = scheme.id || name || `scheme-${timestamp}`;
  const complete = { id, name, timestamp, layout };
  const names = Object.keys(complete) as (keyof typeof complete)[];
  const isComplete = names.every((field) => scheme[field] === complete[field]);
  return isComplete ? (scheme as LayoutScheme) : { ...scheme, ...complete };
}

const FIELDS = {
  id: aText,
  name: aText,
  description: aText,
  layout: (stored: unknown) => repairLayout(readLayout(stored) ?? DEFAULT_LAYOUT),
  timestamp: aNumber(),
  updatedAt: aText,
  userModified: aFlag,
};
