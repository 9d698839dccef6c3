import { useTranslation } from 'react-i18next';
import type { CardViewProps } from './CardContentView';
import { isCardMetadataResolving } from './cardMetadata';

/** Tells the user that the details of a video or a piece of music are still being looked up. */
export function ResolvingNote({ card, facts }: Pick<CardViewProps, 'card' | 'facts'>) {
  const { t } = useTranslation();
  const kind = facts.video?.type === 'youtube' ? 'Video' : facts.music && 'Music';
  const isResolving = isCardMetadataResolving(card.item, facts, t('media.netease.brand'));
  if (!card.isRefreshingMetadata || !kind || !isResolving) return null;
  return (
    <span role="status" className="flex items-center gap-1.5 text-accent-ink text-hint">
      <span className="size-1.5 rounded-full bg-accent motion-safe:animate-pulse" />
      {t(`pasteBoard.metadata.resolving${kind}`)}
    </span>
  );
}
