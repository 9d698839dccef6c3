/*
 * Shows a dialog with a segmented control that switches between the backup page and the storage
 * page. DataModal provides the frame and passes the remaining props on to DataScreen, which holds
 * the chosen tab. That tab starts from a prop and then follows the control or requests that arrive
 * through listenForDataTab.
 */
import { DatabaseIcon, XIcon } from 'lucide-react';
import { useEffect, useId, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type DataTab, listenForDataTab } from '../../../services/openDataTab';
import { Dialog } from '../../../ui/Dialog';
import { ModuleHeaderButton } from '../../../ui/ModuleHeaderButton';
import { ScrollArea } from '../../../ui/ScrollArea';
import { SegmentedControl } from '../../../ui/SegmentedControl';
import { BackupTab, type BackupTabProps } from './BackupTab';
import { StorageTab } from './StorageTab';

type DataScreenProps = BackupTabProps & { firstTab?: DataTab; onClose: () => void };

export type DataModalProps = DataScreenProps & {
  /** A closed dialog may stay mounted. Each time it opens, it begins anew. */
  isOpen?: boolean;
};

/** Everything about the user's data: where it is, how to keep a copy, and what takes room. */
export default function DataModal({ isOpen = true, onClose, ...screen }: DataModalProps) {
  // Links the dialog to the heading that DataScreen draws, which gives the dialog its accessible
  // name.
  const id = useId();
  return (
    <Dialog
      isOpen={isOpen}
      onClose={onClose}
      aria-labelledby={id}
      className="flex h-[min(85dvh,660px)] max-w-2xl flex-col overflow-hidden bg-page p-0"
    >
      <DataScreen titleId={id} onClose={onClose} {...screen} />
    </Dialog>
  );
}

/**
 * Keep the tab state here, below Dialog. DataModal may stay mounted while closed, so state held
 * there would survive until the next opening.
 */
function DataScreen({
  titleId,
  firstTab = 'sync',
  onClose,
  ...backup
}: DataScreenProps & { titleId: string }) {
  const { t } = useTranslation();
  // Read on the first render only: a later change of firstTab does not move an open screen. The
  // value 'trash' has no segment of its own, so the control shows it as 'storage', and the key on
  // StorageTab mounts it anew when the tab changes between the two.
  const [tab, setTab] = useState(firstTab);
  // React keeps setTab the same across renders, so one subscription lasts as long as the screen,
  // and what listenForDataTab returns serves as its cleanup.
  useEffect(() => listenForDataTab(setTab), []);
  return (
    <>
      <header className="flex items-start gap-3 px-4 pt-4 md:px-6 md:pt-6">
        <span className="grid size-11 shrink-0 place-items-center rounded-note bg-accent-soft text-accent-ink">
          <DatabaseIcon className="size-5" />
        </span>
        <div className="min-w-0 flex-1">
          <h2 id={titleId} className="font-bold text-xl leading-6 tracking-tight">
            {t('data.management')}
          </h2>
          <p className="text-muted text-note">{t('data.subtitle')}</p>
        </div>
        <ModuleHeaderButton title={t('common.close')} onClick={onClose}>
          <XIcon />
        </ModuleHeaderButton>
      </header>
      <SegmentedControl
        label={t('data.management')}
        value={tab === 'sync' ? tab : 'storage'}
        onChange={setTab}
        options={[
          { value: 'sync', label: t('data.sync.title') },
          { value: 'storage', label: t('data.tabs.storage') },
        ]}
        className="mx-4 my-4 self-start md:mx-6"
      />
      <ScrollArea axis="managed" className="min-h-0 flex-1 px-4 pb-6 md:px-6">
        {tab === 'sync' ? (
          <BackupTab {...backup} />
        ) : (
          <StorageTab key={tab} isTrashOpen={tab === 'trash'} />
        )}
      </ScrollArea>
    </>
  );
}
