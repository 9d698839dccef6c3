import { type ChangeEvent, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { PlaySound } from '../../../services/useSound';
import { hasLocalData } from '../../../storage/backup';
import { Button } from '../../../ui/Button';
import { ImportChoice } from '../ImportChoice';
import { importData } from '../importData';

/** Brings a backup in, and asks first when there is something that it could replace. */
export function ImportButton({ playSound }: { playSound: PlaySound }) {
  const { t } = useTranslation();
  const chooser = useRef<HTMLInputElement>(null);
  const [file, setFile] = useState<File | null>(null);

  const choose = ({ currentTarget }: ChangeEvent<HTMLInputElement>) => {
    const chosen = currentTarget.files?.[0];
    if (chosen && hasLocalData()) setFile(chosen);
    else importData(playSound, chosen, 'merge');
    // The same file can then be chosen again.
    currentTarget.value = '';
  };

  return (
    <>
      <Button look="plain" className="w-full" onClick={() => chooser.current?.click()}>
        {t('data.importSection.button')}
      </Button>
      <input
        ref={chooser}
        type="file"
        accept=".json"
        hidden
        aria-label={t('data.importSection.button')}
        onChange={choose}
      />
      <ImportChoice
        isOpen={file !== null}
        fileName={file?.name}
        onCancel={() => setFile(null)}
        onChoose={(mode) => {
          setFile(null);
          if (file) importData(playSound, file, mode);
        }}
      />
    </>
  );
}
