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
      let isComplete = true;
      for (const { key, former } of entries.reverse()) {
        // Usually, the trash was written first and comes last here. If another key can't be put back, records
        // may be missing there, so their copies stay in the trash.
        if (key === TRASH_KEY && !isComplete) return;
        try {
          storeText(key, former);
        } catch {
          isComplete = false;
        }
      }
    },
  };
}
