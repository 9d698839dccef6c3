import { stringifyList } from '../records/stringifyList';
import { announceText, readText, storeText } from './storedText';
import { TRASH_KEY } from './trash';

/** Writes several keys that belong together, and takes all of them back when one of them fails. */
export function createJournal() {
  const entries: { key: string; former: string | null }[] = [];
  return {
    write(key: string, value: unknown) {
      const former = readText(key);
      const text = stringifyList(value);
      if (text === former) return;
      storeText(key, text, 'local', former);
      entries.push({ key, former });
    },
    /** Tells this window's screens. They never hear of a change that is taken back. */
    announce() {
      for (const { key } of entries) announceText(key);
    },
    takeBack() {
      const trash = readText(TRASH_KEY);
      let isComplete = true;
      const store = (key: string, text: string | null) => {
        try {
          storeText(key, text);
        } catch {
          isComplete = false;
        }
      };
      for (const { key, former } of entries.reverse()) store(key, former);
      // Records may be missing from a list that can't be put back, so their copies return to the trash.
      if (!isComplete) store(TRASH_KEY, trash);
    },
  };
}
