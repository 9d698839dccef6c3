import { putText } from '../utils/putText';

export type StorageAreaName = 'local' | 'session';

/** Null for a missing key, and where the browser refuses this page its storage. */
export function readText(key: string, area: StorageAreaName = 'local'): string | null {
  try {
    return AREAS[area].storage().getItem(key);
  } catch {
    return null;
  }
}

/** The fallback stands in for a missing text and for one that is no JSON. */
export function parseOr<Value>(text: string | null, fallback: Value): Value {
  try {
    return text === null ? fallback : JSON.parse(text);
  } catch {
    return fallback;
  }
}

/**
 * Stores the text, or removes the key for null, and tells every window. Throws when storage is full.
 * The change is what differs from `basis`, the text that the writer started from.
 */
export function writeText(
  key: string,
  text: string | null,
  area: StorageAreaName = 'local',
  basis = readText(key, area),
) {
  storeText(key, text, area, basis);
  announceText(key, area);
}

/**
 * Stores a default when a page starts. It doesn't count as a change, which would win over another device's choice.
 */
export const writeDefaultText = (key: string, text: string | null, area?: StorageAreaName) =>
  writeText(key, text, area, text);

/** Functions that run before the text of their key is replaced. They throw if it must not be replaced. */
export const guards = new Map<string, () => void>();

/**
 * Stores a text like `writeText`, but without the announcement: the caller makes it once all that belongs to
 * the text is stored.
 */
export function storeText(
  key: string,
  text: string | null,
  area: StorageAreaName = 'local',
  basis = readText(key, area),
) {
  const { storage, unannounced } = AREAS[area];
  if (text !== null && area === 'local') guards.get(key)?.();
  if (text === null) storage().removeItem(key);
  else putText(storage(), key, text);
  const oldText = unannounced.has(key) ? unannounced.get(key) : basis;
  // Back at the text that was last announced, there is nothing to tell.
  if (oldText === text) unannounced.delete(key);
  else if (!unannounced.has(key)) unannounced.set(key, basis);
}

/** The browser's storage event reaches only the other windows, so this one is told here. */
export function announceText(key: string, area: StorageAreaName = 'local') {
  const { event, storage, unannounced } = AREAS[area];
  // Read back from storage, because the browser hands on storage's own copy of a long text
  // as it is, but copies any other.
  const newValue = storage().getItem(key);
  // Null would mean that the writer doesn't know the former text.
  const oldValue = (unannounced.has(key) ? unannounced.get(key) : newValue) ?? '';
  unannounced.delete(key);
  window.dispatchEvent(
    new StorageEvent(event, { key, oldValue, newValue, storageArea: storage() }),
  );
}

/** Calls back for the writes of every window. The key is null when the whole storage was cleared. */
export function listenToStorage(
  onChange: (key: string | null) => void,
  area: StorageAreaName = 'local',
): () => void {
  const { event: ownEvent, storage } = AREAS[area];
  const hear = ({ key, storageArea }: StorageEvent) => {
    if (!storageArea || storageArea === storage()) onChange(key);
  };
  window.addEventListener('storage', hear);
  window.addEventListener(ownEvent, hear);
  return () => {
    window.removeEventListener('storage', hear);
    window.removeEventListener(ownEvent, hear);
  };
}

declare global {
  interface WindowEventMap {
    'local-storage': StorageEvent;
    'session-storage': StorageEvent;
  }
}

/** `unannounced` holds, by key, the former texts of writes that were not announced yet. */
const AREAS = {
  local: {
    event: 'local-storage',
    storage: () => localStorage,
    unannounced: new Map<string, string | null>(),
  },
  session: {
    event: 'session-storage',
    storage: () => sessionStorage,
    unannounced: new Map<string, string | null>(),
  },
} as const;
