import { isRecord } from '../../utils/isRecord';
import { aFlag, aNumber, aText, readFields } from '../read/readFields';
import { readList } from '../read/readList';
import { DEFAULT_LAYOUT } from './defaultLayout';
import type { Layout } from './layoutItems';
import { readLayout, repairLayout } from './repairLayout';

/** A layout that is saved under a name. */
export type LayoutScheme = {
  /** The id of a preset, or `layout-` and the time at which the user saved the layout. */
  id: string;
  name: string;
  /** Only presets have a description. */
  description?: string;
  layout: Layout;
  /** The time of the last change. Lists begin with the newest scheme. */
  timestamp: number;
  /** The same time, in the form that the sync compares. */
  updatedAt?: string;
  /** Whether the user has saved a layout into this preset. New versions don't replace it then. */
  userModified?: boolean;
};

export const readSchemes = (stored: unknown): readonly LayoutScheme[] =>
  readList(Array.isArray(stored) ? stored : [], readScheme);

function readScheme(stored: unknown): LayoutScheme | undefined {
  if (!isRecord(stored) || !Object.keys(stored).length) return;
  const scheme = readFields<Partial<LayoutScheme>>(stored, FIELDS);
  const { name = '', timestamp = 0, layout = DEFAULT_LAYOUT } = scheme;
  // Older records have no id.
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
