/*
 * Lays out the backup page of the data dialog: the sync manager on top, then a grid with the
 * export, import, analytics and image compression cards. The component keeps no state of its own.
 * Both handlers and the compression flag come down as props, while the analytics switch reads and
 * sets its value through a hook.
 */
import { DownloadIcon, UploadIcon } from 'lucide-react';
import type { ChangeEventHandler, ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { useAnalytics } from '../../../services/useAnalytics';
import { Switch } from '../../../ui/Switch';
import { SyncManager } from '../../SyncManager';
import type { exportData } from '../exportData';
import { ExportMenu } from './ExportMenu';
import { ImportButton } from './ImportButton';

export type BackupTabProps = {
  /**
   * ExportMenu calls this with a format and a target, and reads the awaited result of a clipboard
   * export as success or failure.
   */
  onExport: typeof exportData;
  /** Called when the user has chosen a file. */
  onImport: ChangeEventHandler<HTMLInputElement>;
  /**
   * The switch only displays this value, so a press shows no effect until the parent passes the
   * new one down.
   */
  compressImages: boolean;
  setCompressImages: (compress: boolean) => void;
};

export function BackupTab({
  onExport,
  onImport,
  compressImages,
  setCompressImages,
}: BackupTabProps) {
  const { t } = useTranslation();
  const analytics = useAnalytics();
  return (
    <>
      <SyncManager />
      <h3 className="mt-6 mb-3 font-semibold text-muted text-note">{t('data.tabs.backup')}</h3>
      <div className="grid gap-3 sm:grid-cols-2">
        <DataCard
          title={t('data.exportSection.title')}
          hint={t('data.exportSection.desc')}
          icon={<DownloadIcon />}
        >
          <ExportMenu onExport={onExport} />
        </DataCard>
        <DataCard
          title={t('data.importSection.title')}
          hint={t('data.importSection.desc')}
          icon={<UploadIcon />}
        >
          <ImportButton onImport={onImport} />
        </DataCard>
        <div className={CARD}>
          <Switch
            checked={analytics.isEnabled}
            onChange={analytics.setEnabled}
            hint={t('data.stats.desc')}
          >
            <span className="font-semibold">{t('data.stats.title')}</span>
          </Switch>
        </div>
        <div className={CARD}>
          <Switch
            checked={compressImages}
            onChange={setCompressImages}
            hint={t('data.compression.desc')}
          >
            <span className="font-semibold">{t('data.compression.title')}</span>
          </Switch>
        </div>
      </div>
    </>
  );
}

/**
 * Declared below BackupTab, which works because the components read it while rendering, after the
 * whole module has been evaluated.
 */
const CARD = 'rounded-inner border border-line bg-surface p-4';

type DataCardProps = { title: string; hint: string; icon: ReactNode; children: ReactNode };

/**
 * The hint can wrap to a different number of lines in each card. The auto margin pushes the button
 * to the bottom edge, so the buttons of two cards side by side stay level.
 */
function DataCard({ title, hint, icon, children }: DataCardProps) {
  return (
    <section className={`flex flex-col ${CARD}`}>
      <h4 className="flex items-center gap-2 font-semibold [&_svg]:size-4 [&_svg]:text-muted">
        {icon}
        {title}
      </h4>
      <p className="mt-1 mb-4 text-muted text-note">{hint}</p>
      <div className="mt-auto">{children}</div>
    </section>
  );
}
