import { openExternalLink } from '../../services/openExternalLink';
import type { CardViewProps } from './CardContentView';
import { CardLinkView } from './CardLinkView';
import { CardMusicView } from './CardMusicView';
import { CardVideoView } from './CardVideoView';

/** What plays or stands at another site, shown in the card itself. */
export default function CardMediaView(view: CardViewProps) {
  const { card, facts } = view;
  const { music, audioEmbed, video, externalLink } = facts;
  if (music?.id) return <CardMusicView card={card} piece={music} />;
  if (audioEmbed?.provider === 'Apple Podcasts') {
    return (
      <>
        <iframe
          src={audioEmbed.url}
          title={audioEmbed.provider}
          height={audioEmbed.height}
          loading="lazy"
          allow="autoplay; clipboard-write; encrypted-media; fullscreen; picture-in-picture"
          className="w-full rounded-note border-0"
        />
        <a
          href={externalLink ?? undefined}
          target="_blank"
          rel="noopener noreferrer"
          onClick={(event) => openExternalLink(event, externalLink)}
          className="mt-1 block w-fit text-hint text-muted hover:text-ink"
        >
          {audioEmbed.provider} ↗
        </a>
      </>
    );
  }
  if (!video) return <CardLinkView {...view} />;
  return <CardVideoView {...view} video={video} />;
}
