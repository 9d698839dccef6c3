import type { SyncContext } from '../known/syncTypes';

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
  let error: unknown;
  for (const [key, text] of texts) error ??= findObstacle(key, text);
  // A list may shrink because records move from it to one that had no room yet. If the page crashed in
  // between, they would be lost. So no list shrinks in vain.
  if (error && hasRoomForRest()) error = storeInTurn(texts);
  if (!error) return;
  storeInTurn(former);
  throw error;

  /** Stores the text, or answers why it can't be stored. */
  function findObstacle(key: string, text: string | null): unknown {
    try {
      if (storage.getItem(key) !== text) writeSyncedValue(key, text);
    } catch (error) {
      return error;
    }
  }

  function hasRoomForRest(): boolean {
    const growth = [...texts].reduce(
      (sum, [key, text]) => sum + toLength(text) - toLength(storage.getItem(key)),
      0,
    );
    return growth <= 0 || storage.hasRoom(growth);
  }

  function storeInTurn(wanted: Texts): unknown {
    let rest = [...wanted];
    for (;;) {
      let error: unknown;
      const failed = rest.filter(([key, text]) => {
        const obstacle = findObstacle(key, text);
        error ??= obstacle;
        return Boolean(obstacle);
      });
      if (!failed.length || failed.length === rest.length) return error;
      rest = failed;
    }
  }
}

const toLength = (text: string | null) => text?.length ?? 0;
