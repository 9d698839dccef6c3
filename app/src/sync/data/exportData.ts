/*
 * Turns the stored data into JSON or Markdown and delivers it as a file or to the clipboard. A
 * table holds what differs between the formats: the writer, the file name, the MIME type and the
 * messages. Files go through the desktop bridge if it can save them, otherwise through a download
 * link. Errors on the way end in one catch, which logs them and tells the user, so callers learn
 * of success only for the clipboard.
 */
import { getDesktopBridge } from '../../bridge/pageHost';
import { buildMarkdownExport } from '../../records/buildMarkdownExport';
import { stringifyList } from '../../records/stringifyList';
import { copyText } from '../../services/copyText';
import { i18n } from '../../services/i18n';
import { readBackup } from '../../storage/backup';
import { type PlayMessageSound, showMessage } from './showMessage';

export type ExportFormat = keyof typeof FORMATS;
export type ExportTarget = 'file' | 'clipboard';

/** Saves all of the user's data as a file, or copies it. Answers true once it is on the clipboard. */
export async function exportData(
  format: ExportFormat = 'json',
  target: ExportTarget = 'file',
  playSound: PlayMessageSound = () => {},
): Promise<true | undefined> {
  try {
    const now = new Date();
    // Written before the target is looked at, so both targets get the same text.
    const content = FORMATS[format].write(readBackup(), now);
    if (target === 'file') {
      // The day is that of UTC: at 01:00 on 19 September in UTC+2, the file is still named
      // 2026-09-18.
      const message = await saveFile(format, now.toISOString().slice(0, 10), content);
      // No message means that the user cancelled, so there is neither sound nor text.
      if (message) await showMessage(playSound, 'save', message);
      return;
    }
    if (format === 'json') throw new Error('Clipboard export is only supported for Markdown');
    await copyText(content);
    playSound('save');
    return true;
  } catch (error) {
    console.error('Export failed:', error);
    const reason = error instanceof Error ? error.message : String(error);
    await showMessage(playSound, 'error', i18n.t('backup.exportFailed', { error: reason }));
  }
}

/**
 * A new format needs only an entry here, since the type ExportFormat is taken from the keys. Both
 * writers are called with the backup and the time, though the one for JSON ignores the time.
 */
const FORMATS = {
  json: {
    write: writeBackup,
    name: (date: string) => `tavrin-backup-${date}.json`,
    type: 'application/json',
    saved: 'backup.savedTo',
    attempted: 'backup.exportAttempt',
  },
  markdown: {
    write: buildMarkdownExport,
    name: (date: string) => `tavrin-export-${date}.md`,
    type: 'text/markdown',
    saved: 'backup.markdownSavedTo',
    attempted: 'backup.markdownExportAttempt',
  },
} as const;

function writeBackup(backup: Record<string, unknown>): string {
  try {
    return JSON.stringify(backup, null, 2);
  } catch {
    // The browser can't write a damaged record that is nested too deeply. The backup holds it all the same.
    return stringifyList(backup);
  }
}

/** Answers the message for the user, or nothing if they cancelled. */
async function saveFile(format: ExportFormat, date: string, content: string) {
  const { name, type, saved, attempted } = FORMATS[format];
  const filename = name(date);
  const bridge = getDesktopBridge();
  // A browser doesn't report whether a download was finished, so the message speaks only of an
  // attempt.
  if (!bridge?.saveFile) {
    download(filename, new Blob([content], { type: `${type};charset=utf-8` }));
    return i18n.t(attempted, { filename });
  }
  const answer = await bridge.saveFile({ filename, content });
  if (answer.success) return i18n.t(saved, { path: answer.filePath });
  // The mere presence of the field marks a cancelled save, which answers undefined. Other failures
  // are thrown to reach the catch in exportData, an empty error text as "Unknown error".
  if (!('canceled' in answer)) throw new Error(answer.error || 'Unknown error');
}

function download(filename: string, file: Blob) {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(file);
  link.download = filename;
  document.body.append(link);
  link.click();
  link.remove();
  // Until it is revoked, the URL keeps the whole blob in memory.
  URL.revokeObjectURL(link.href);
}
