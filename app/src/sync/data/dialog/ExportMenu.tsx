/*
 * Offers three ways to export from a popover: a JSON file, a Markdown file, or Markdown on the
 * clipboard. The two file options close the menu at once, while copying keeps it open until the
 * result is known. The work itself is done by the onExport handler from the parent.
 */
import { ChevronDownIcon, FileBracesIcon, FileTextIcon } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useCloseAfterSuccess } from '../../../hooks/useCloseAfterSuccess';
import { useFlashId } from '../../../hooks/useFlashId';
import { Button } from '../../../ui/Button';
import { CopyStatusIcon } from '../../../ui/CopyStatusIcon';
import { Popover } from '../../../ui/Popover';
import type { ExportFormat, exportData } from '../exportData';

export function ExportMenu({ onExport }: { onExport: typeof exportData }) {
  const { t } = useTranslation();
  // Holds the pressed button, which serves both as the open flag and as the popover's trigger.
  // Null means closed, and a second press on the button sets it back to null.
  const [opener, setOpener] = useState<HTMLElement | null>(null);
  const [copied, markCopied] = useFlashId<true>();
  const close = () => setOpener(null);
  // Gets the open state as well as the way to close, as the user may shut the menu while a copy is
  // still running.
  const closeAfterSuccess = useCloseAfterSuccess(opener !== null, close);

  // Nothing here waits for the file or reads the result, so a failed export has to be reported by
  // onExport itself.
  const save = (format: ExportFormat) => {
    close();
    onExport(format, 'file');
  };
  // The menu must not close first, because the check mark that confirms the copy is drawn inside
  // it.
  const copy = () =>
    closeAfterSuccess(async () => {
      // A false result leaves the icon unmarked, and returning it tells closeAfterSuccess that the
      // copy did not succeed.
      const isCopied = await onExport('markdown', 'clipboard');
      if (isCopied) markCopied(true);
      return isCopied;
    });

  return (
    <>
      <Button
        className="w-full"
        aria-haspopup="dialog"
        aria-expanded={opener !== null}
        onClick={({ currentTarget }) => setOpener(opener ? null : currentTarget)}
      >
        {t('data.exportSection.button')}
        <ChevronDownIcon />
      </Button>
      {opener && (
        <Popover
          label={t('data.exportSection.button')}
          trigger={opener}
          onClose={close}
          className="w-72"
        >
          <Option
            icon={<FileBracesIcon />}
            label={t('data.exportSection.jsonOptionLabel')}
            hint={t('data.exportSection.jsonOptionDesc')}
            onClick={() => save('json')}
          />
          <Option
            icon={<FileTextIcon />}
            label={t('data.exportSection.markdownOptionLabel')}
            hint={t('data.exportSection.markdownOptionDesc')}
            onClick={() => save('markdown')}
          />
          <Option
            icon={<CopyStatusIcon success={copied !== null} />}
            label={t('data.exportSection.copyMarkdownOptionLabel')}
            hint={t('data.exportSection.copyMarkdownOptionDesc')}
            onClick={copy}
          />
        </Popover>
      )}
    </>
  );
}

type OptionProps = { icon: ReactNode; label: string; hint: string; onClick: () => void };

/**
 * Label and hint both sit inside the button, so the whole row can be pressed and a screen reader
 * announces the two together. The explicit type keeps a press from submitting a surrounding form.
 */
function Option({ icon, label, hint, onClick }: OptionProps) {
  return (
    <button
      type="button"
      onClick={onClick}
      className="flex w-full items-start gap-2.5 rounded-[10px] px-2.5 py-2 text-start hover:bg-sunken focus-visible:bg-sunken [&_svg]:size-4 [&_svg]:shrink-0"
    >
      <span className="mt-px text-muted">{icon}</span>
      <span>
        <span className="block font-medium">{label}</span>
        <span className="block text-hint text-muted">{hint}</span>
      </span>
    </button>
  );
}
