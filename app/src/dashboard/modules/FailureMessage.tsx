/*
 * Tells the user that a module has stopped, and offers a reload, a backup and a reset of the page.
 * `ModuleBoundary` renders it in place of the failed module.
 */
import { DownloadIcon, EraserIcon, RotateCwIcon } from 'lucide-react';
import { useTranslation } from 'react-i18next';
import { resetPage } from '../../services/resetPage';
import { saveBackup } from '../../sync/data/saveBackup';
import { Chip } from '../../ui/Chip';

/** Says which module has failed, and offers help. In a low card, only one line and icons remain. */
export default function FailureMessage({ name }: { name: string }) {
  const { t } = useTranslation();
  const ways = [
    { icon: RotateCwIcon, label: t('error.reload'), act: () => location.reload() },
    { icon: DownloadIcon, label: t('error.saveBackup'), act: saveBackup },
    { icon: EraserIcon, label: t('error.resetCache'), act: resetPage },
  ];
  // The height queries measure the size container that `ModuleBoundary` puts around this message.
  // At 12rem, for example, the hint still shows, but the labels are left to screen readers and the
  // `title` of the chips. Below 10rem the hint goes too.
  return (
    <div role="alert" className="text-balance text-center text-note">
      <h2 className="font-semibold">{t('error.stopped', { name })}</h2>
      <p className="mt-1 text-muted [@container(height<10rem)]:hidden">{t('error.stoppedHint')}</p>
      <div className="mt-4 flex flex-wrap justify-center gap-2 [@container(height<10rem)]:mt-1">
        {ways.map(({ icon: Icon, label, act }) => (
          <Chip key={label} title={label} onClick={act}>
            <Icon />
            <span className="[@container(height<16rem)]:sr-only">{label}</span>
          </Chip>
        ))}
      </div>
    </div>
  );
}
