/*
 * Connects the data dialog with the export and import, and puts a question in between where an
 * import could affect existing data. A chosen file either goes straight into a merge or waits in
 * the state until the user picks a mode.
 */
import { type ChangeEvent, useState } from 'react';
import type { PlaySound } from '../../services/useSound';
import { hasLocalData, replacesLocalData } from '../../storage/backup';
import DataModal, { type DataModalProps } from './dialog/DataModal';
import { exportData } from './exportData';
import { ImportChoice } from './ImportChoice';
import { importData } from './importData';

type DataManagerProps = Omit<DataModalProps, 'onExport' | 'onImport'> & { playSound: PlaySound };

/** The dialog about the user's data, with its export and import. */
export default function DataManager({ playSound, ...dialog }: DataManagerProps) {
  const [file, setFile] = useState<File | null>(null);

  const choose = async ({ currentTarget }: ChangeEvent<HTMLInputElement>) => {
    const chosen = currentTarget.files?.[0];
    // The same file can then be chosen again.
    currentTarget.value = '';
    if (!chosen) return;
    // The file is read only if there is no local data, as that alone is reason enough to ask. A
    // file that cannot be read counts as empty text here.
    const asks = hasLocalData() || replacesLocalData(await chosen.text().catch(() => ''));
    if (asks) setFile(chosen);
    else importData(chosen, 'merge', playSound);
  };

  return (
    <>
      <DataModal
        {...dialog}
        onExport={(format, target) => exportData(format, target, playSound)}
        onImport={choose}
      />
      <ImportChoice
        isOpen={file !== null}
        fileName={file?.name}
        onCancel={() => setFile(null)}
        onChoose={(mode) => {
          setFile(null);
          // `file` is still the chosen one, since the state set above changes only with the next
          // render.
          if (file) importData(file, mode, playSound);
        }}
      />
    </>
  );
}
