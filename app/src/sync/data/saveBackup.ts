import { afterFirstScreen } from '../../services/afterFirstScreen';
import { i18n, withTextsAndStyles } from '../../services/i18n';
import { showMessage } from './showMessage';

const loadExport = () => withTextsAndStyles(import('./exportData'));

// Loaded in advance, since there may be no connection when something breaks.
const loaded = afterFirstScreen()
  .then(loadExport)
  .catch(() => null);

/** Saves all of the user's data from a page where something has broken. */
export async function saveBackup() {
  try {
    const { exportData } = (await loaded) ?? (await loadExport());
    await exportData();
  } catch (error) {
    await showMessage(() => {}, 'error', i18n.t('backup.exportFailed', { error: String(error) }));
  }
}
