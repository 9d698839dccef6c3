import { isRecord } from '../../utils/isRecord';

/** The id of the tab that shows all cards. */
export const ALL_TAB_ID = '__ALL__';

/** Reads the name of a tab. Older versions stored a tab as a record with its name. */
export function getBoardTabName(tab: unknown): string {
  const name = isRecord(tab) ? tab.name : tab;
  return typeof name === 'string' ? name.trim() : '';
}

/** Reads the names of the tabs from every form in which they were ever stored. */
export function normalizeTabList(value: unknown, fallback: string[] = []): string[] {
  if (Array.isArray(value)) return readNames(value);
  if (!isRecord(value)) return fallback;
  if (Array.isArray(value.tabs)) return readNames(value.tabs);
  // A list that an older version turned into a record: its positions are the fields, in order.
  const names = Object.entries(value).flatMap(([position, name]) =>
    /^\d/.test(position) && typeof name === 'string' ? [name] : [],
  );
  return names.length ? names : fallback;
}

/** Returns the same list if it holds only valid names. */
function readNames(tabs: unknown[]): string[] {
  const names = tabs.map((tab) => (typeof tab === 'string' ? tab : getBoardTabName(tab)));
  return names.every((name, index) => name.trim() && name === tabs[index])
    ? (tabs as string[])
    : [...new Set(names.filter((name) => name.trim()))];
}
