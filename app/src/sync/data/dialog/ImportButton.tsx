/*
 * Draws a button that opens the system's file chooser by clicking a hidden file input through a
 * ref. The input's change event goes to the caller as it is, so the caller takes the chosen file
 * from it.
 */
import { type ChangeEventHandler, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '../../../ui/Button';

type ImportButtonProps = { onImport: ChangeEventHandler<HTMLInputElement> };

export function ImportButton({ onImport }: ImportButtonProps) {
  const { t } = useTranslation();
  const chooser = useRef<HTMLInputElement>(null);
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
        onChange={onImport}
      />
    </>
  );
}
