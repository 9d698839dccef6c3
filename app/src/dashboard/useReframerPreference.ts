import { useLayoutEffect, useState } from 'react';
import { useStableFunctions } from '../hooks/useStableFunctions';
import {
  listenToStorage,
  parseOr,
  readText,
  writeDefaultText,
  writeText,
} from '../storage/storedText';
import { isWriting } from '../writing/caret';
import { useKeptView } from '../writing/useKeptView';

const SHARED_KEY = 'nefo-show-reframer';
const OWNER_KEY = 'nefo-sync-owner';

type Preference = { ownKey: string; isShown: boolean };

/**
 * Whether the reframer is shown below the title. Each account has its own choice. The shared key
 * holds the current one, and is synchronised with other devices.
 */
export function useReframerPreference() {
  const [held, hold] = useState(() => readPreference(readOwnKey()));
  const { ownKey, isShown } = held;

  useLayoutEffect(() => {
    save({ ownKey, isShown }, writeDefaultText);
  }, [ownKey, isShown]);

  useLayoutEffect(
    () =>
      listenToStorage((key) => {
        if (key === SHARED_KEY) hold(followShared);
        if (key === OWNER_KEY || key === null) hold(followOwner);
      }),
    [],
  );

  const { setShown } = useStableFunctions({
    setShown(isShown: boolean) {
      save({ ownKey, isShown }, writeText);
      hold({ ownKey, isShown });
    },
  });
  // The user may be writing in its library.
  const shown = useKeptView(isShown, (before) => (isWriting() ? before : isShown));
  return [shown, setShown] as const;
}

function followShared(held: Preference): Preference {
  const isShown = parseOr<unknown>(readText(SHARED_KEY), null);
  return typeof isShown !== 'boolean' || isShown === held.isShown ? held : { ...held, isShown };
}

function followOwner(held: Preference): Preference {
  const ownKey = readOwnKey();
  return ownKey === held.ownKey ? held : readPreference(ownKey);
}

function readOwnKey(): string {
  return `${SHARED_KEY}:${readText(OWNER_KEY) || 'guest'}`;
}

function readPreference(ownKey: string): Preference {
  const text = readText(ownKey) ?? readText(SHARED_KEY);
  return { ownKey, isShown: parseOr<unknown>(text, true) !== false };
}

function save({ ownKey, isShown }: Preference, write: typeof writeText) {
  const text = JSON.stringify(isShown);
  try {
    // Written before the shared key: another window that hears of the shared one may read this.
    for (const key of [ownKey, SHARED_KEY]) if (readText(key) !== text) write(key, text);
  } catch {
    // The choice still applies in this window.
  }
}
