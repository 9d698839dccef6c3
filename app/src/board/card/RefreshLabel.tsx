import { useTranslation } from 'react-i18next';
import type { MetadataRefreshState } from '../boardProps';

type RefreshLabelProps = {
  state: MetadataRefreshState | undefined;
  /** The streaming service's own frame loads anew with it. */
  isStream: boolean;
};

/** Says how the last look at the card's link went. */
export function RefreshLabel({ state, isStream }: RefreshLabelProps) {
  const { t } = useTranslation();
  const texts = isStream ? { ...TEXTS, ...STREAM_TEXTS } : TEXTS;
  return <span aria-live="polite">{t(`pasteBoard.item.${texts[state ?? 'idle']}`)}</span>;
}

const TEXTS = {
  idle: 'refreshMetadata',
  loading: 'refreshingMetadata',
  success: 'refreshMetadataSuccess',
  unchanged: 'refreshMetadataUnchanged',
  error: 'refreshMetadataError',
  unavailable: 'refreshMetadataUnavailable',
  network: 'refreshMetadataNetwork',
  timeout: 'refreshMetadataTimeout',
  rate_limit: 'refreshMetadataRateLimit',
} as const;

const STREAM_TEXTS = {
  success: 'refreshEmbedMetadataSuccess',
  unchanged: 'refreshEmbedMetadataUnchanged',
  error: 'refreshEmbedMetadataError',
} as const;
