import type { TrashEntry } from '../../records/card/boardItem';
import { BOARD_RECOVERY_KEY } from '../../utils/boardSync';
import { createJournal } from '../createJournal';
import { reportLocalFailure } from '../reportLocalFailure';
import { parseOr, readText } from '../storedText';
import { DELETED_IDS_KEY, readTombstones } from '../tombstones';
import { isCardEntry } from './trashedCards';

/**
 * Other devices rebuild their trash from the recovery list, so cards that are deleted for good have
 * to leave it too. Answers false when that could not be stored.
 */
export function purgeBoardRecoveryForTrash(entries: readonly TrashEntry[]): boolean {
  const cards = entries.filter(isCardEntry).map(({ content }) => content);
  const ids = new Set(cards.filter(({ id }) => id != null).map(({ id }) => String(id)));
  if (!ids.size) return true;
  const journal = createJournal();
  try {
    const tombstones = readTombstones();
    const now = new Date().toISOString();
    const purged = Object.fromEntries([...ids].map((id) => [id, now]));
    journal.write(DELETED_IDS_KEY, {
      ...tombstones,
      [BOARD_RECOVERY_KEY]: { ...tombstones[BOARD_RECOVERY_KEY], ...purged },
    });
    const recovery = parseOr<unknown>(readText(BOARD_RECOVERY_KEY), null);
    const kept = Array.isArray(recovery)
      ? recovery.filter((card) => !ids.has(String(card?.id)))
      : [];
    journal.write(BOARD_RECOVERY_KEY, kept);
  } catch (error) {
    journal.takeBack();
    reportLocalFailure(error);
    return false;
  }
  journal.announce();
  return true;
}
