import type { SyncContext } from './syncTypes';

type Texts = ReadonlyMap<string, string | null>;

/**
 * Stores all of these texts, or throws and leaves everything as it was. Where storage is nearly full, a text
 * waits until others have shrunk.
 */
export function storeTogether(
  { host: { storage }, writeSyncedValue }: Pick<SyncContext, 'host' | 'writeSyncedValue'>,
  texts: Texts,
) {
  const former: Texts = new Map([...texts.keys()].map((key) => [key, storage.getItem(key)]));
  const error = storeInTurn(texts);
  if (!error) return;
  storeInTurn(former);
  throw error;

  function storeInTurn(wanted: Texts): unknown {
    let rest = [...wanted];
    for (;;) {
      let error: unknown;
      const failed = rest.filter(([key, text]) => {
        if (storage.getItem(key) === text) return false;
        try {
          writeSyncedValue(key, text);
          return false;
        } catch (reason) {
          error = reason;
          return true;
        }
      });
      if (!failed.length || failed.length === rest.length) return error;
      rest = failed;
    }
  }
}
