import { useTranslation } from 'react-i18next';
import { NubbletAvatar } from '../mascot/NubbletAvatar';

/** The mascot beside a heading, or in a row of its own with a calming line. */
export function ChangelogCompanion({ inline = false }: { inline?: boolean }) {
  const { t } = useTranslation();
  const mascot = (
    <NubbletAvatar expression="happy" label={t('common.changelogCompanionName')} animated={false} />
  );
  if (inline) return <span className="inline-block h-10 w-11 align-middle">{mascot}</span>;
  return (
    <div className="flex items-center gap-3">
      <span className="h-12 w-14 shrink-0">{mascot}</span>
      <p className="text-muted text-note">{t('common.changelogCompanionLine')}</p>
    </div>
  );
}
