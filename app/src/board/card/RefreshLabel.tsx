import { useTranslation } from 'react-i18next';
import type { MetadataRefreshState } from '../cardProps';

type RefreshLabelProps = {
  state: MetadataRefreshState | undefined;
  /** Whether the card shows the frame of a streaming service, which is loaded again as well. */
  isStream: boolean;
};

/** Label of the menu entry that updates a card's link. It also tells how the last update went. */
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
