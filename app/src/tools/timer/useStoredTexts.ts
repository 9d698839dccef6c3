import { useCallback, useMemo, useSyncExternalStore } from 'react';
import { listenToStorage, readText } from '../../storage/storedText';

type Texts = readonly (string | null)[];

/** The stored texts of several keys, updated together. `keys` must be the same array in every render. */
export function useStoredTexts(keys: readonly string[]): Texts {
  const subscribe = useCallback(
    (onChange: () => void) =>
      listenToStorage((key) => {
        if (key === null || keys.includes(key)) onChange();
      }),
    [keys],
  );
  const snapshot = useSyncExternalStore(subscribe, () => JSON.stringify(readTexts(keys)));
  return useMemo(() => JSON.parse(snapshot), [snapshot]);
}

export function readTexts(keys: readonly string[]): Texts {
  return keys.map((key) => readText(key));
}
