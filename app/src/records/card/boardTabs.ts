import { isRecord } from '../../utils/isRecord';

/** Older versions stored a tab as a record with its name. */
export function getBoardTabName(tab: unknown): string {
  const name = isRecord(tab) ? tab.name : tab;
  return typeof name === 'string' ? name.trim() : '';
}

/** Reads every form in which the names of the tabs were ever stored. */
export function normalizeTabList(value: unknown, fallback: string[] = []): string[] {
  if (Array.isArray(value)) return value;
  if (!isRecord(value)) return fallback;
  if (Array.isArray(value.tabs)) return value.tabs;
  // A list that was once spread into a record: its names stand under their positions, in order.
  const names = Object.entries(value).flatMap(([position, name]) =>
    /^\d/.test(position) && typeof name === 'string' ? [name] : [],
  );
  return names.length ? names : fallback;
}
