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

/** Older records have no id, and imported ones may be damaged. */
export type StoredScheme = Partial<LayoutScheme>;

export function listStoredSchemes(stored: unknown): StoredScheme[] {
  return toList(stored).filter((scheme) => scheme?.constructor === Object) as StoredScheme[];
}

export function toList(stored: unknown): readonly unknown[] {
  return Array.isArray(stored) ? stored : [];
}

export function readSchemes(stored: unknown): LayoutScheme[] {
  return listStoredSchemes(stored).map((scheme) => {
    const name = String(scheme.name ?? '');
    const timestamp = Number(scheme.timestamp) || 0;
    const id = scheme.id || name || `scheme-${timestamp}`;
    return { ...scheme, id, name, timestamp, layout: repairLayout(readLayout(scheme.layout)) };
  });
}
