/*
 * Reads the chosen file, has it combined with what is stored here, and reloads the page so that
 * everything starts from the new data. The reload comes only after the restore has finished.
 * Failures are logged and told to the user in one of two ways.
 */
import { i18n } from '../../services/i18n';
import { type ImportMode, INVALID_BACKUP, restoreBackup } from '../../storage/backup';
import { reportLocalFailure } from '../../storage/reportLocalFailure';
import { isLackOfRoom } from '../../utils/putText';
import { combineBackup } from './combineBackup';
import { type PlayMessageSound, showMessage } from './showMessage';

/** Stores a backup and loads the page anew. If it can't be stored, everything stays as it was. */
export async function importData(
  file: File | undefined,
  mode: ImportMode,
  playSound: PlayMessageSound = () => {},
) {
  // Without a file there is neither a message nor a reload.
  if (!file) return;
  try {
    await restoreBackup(await file.text(), mode, (backup, here) =>
      combineBackup(backup, here, mode, Date.now()),
    );
    location.reload();
  } catch (error) {
    console.error('Import failed:', error);
    // Lack of room has its own report, so here only the sound is played and no second message
    // appears.
    if (isLackOfRoom(error)) {
      playSound('error');
      return reportLocalFailure(error);
    }
    await showMessage(playSound, 'error', i18n.t('backup.importFailed', { error: reason(error) }));
  }
}

function reason(error: unknown): string {
  if (!(error instanceof Error)) return String(error);
  // The storage throws a fixed text for a file it can't use, which is replaced by a translated
  // one.
  return error.message === INVALID_BACKUP ? i18n.t('backup.invalidFormat') : error.message;
}
