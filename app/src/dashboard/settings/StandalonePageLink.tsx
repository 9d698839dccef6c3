/*
 * Renders a label as a link that opens the feature's own page in a new tab.
 */
import { ExternalLinkIcon } from 'lucide-react';
import { useTranslation } from 'react-i18next';
import { getWebUrl } from '../../services/getWebUrl';
import { type Feature, modulePath } from '../standalone/modulePath';

export function StandalonePageLink({ feature, label }: { feature: Feature; label: string }) {
  const { t } = useTranslation();
  // Used twice: as the tooltip, and as hidden text that makes the purpose of the link part of its
  // accessible name.
  const hint = t('helpModal.openStandalonePage');
  return (
    <a
      href={getWebUrl(modulePath(feature))}
      target="_blank"
      rel="noopener noreferrer"
      title={hint}
      className="touch-target inline-flex items-center gap-1.5 rounded-sm hover:text-accent-ink"
    >
      {label}
      <ExternalLinkIcon className="quiet size-3.5 text-muted" />
      <span className="sr-only">{hint}</span>
    </a>
  );
}
