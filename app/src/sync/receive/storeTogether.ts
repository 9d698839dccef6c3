import type { SyncContext, SyncStorage } from '../known/syncTypes';

export type Texts = ReadonlyMap<string, string | null>;

/**
 * Stores all of these texts, or throws and puts the `former` ones back. Where storage is nearly full, a text
 * waits until others have shrunk.
 */
export function storeTogether(
  { host: { storage }, writeSyncedValue }: Pick<SyncContext, 'host' | 'writeSyncedValue'>,
  texts: Texts,
  former = readTexts(storage, texts),
) {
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

/** What is stored now under the keys of these texts. */
export const readTexts = (storage: Pick<SyncStorage, 'getItem'>, texts: Texts): Texts =>
  new Map([...texts.keys()].map((key) => [key, storage.getItem(key)]));

const toLength = (text: string | null) => text?.length ?? 0;
