/*
 * Picks the one embed that fits the link facts of a card and renders it. The cases are tried from
 * top to bottom and the first match wins, so their order decides what a card shows when several
 * facts are set.
 */
import { RedditEmbed } from '../media/RedditEmbed';
import { SpotifyEmbed } from '../media/SpotifyEmbed';
import { ThreadsEmbed } from '../media/ThreadsEmbed';
import { TweetEmbed } from '../media/TweetEmbed';
import { ExternalLink } from '../text/ExternalLink';
import type { CardViewProps } from './CardContentView';
import { CardMusicView } from './CardMusicView';
import { CardVideoView } from './CardVideoView';

/** Shows the music, video or post of another site in the card itself. */
export default function CardMediaView(view: CardViewProps) {
  const { card, facts } = view;
  const { music, audioEmbed, threadUrl, threadsEmbedUrl, tweetId, video, externalLink } = facts;
  if (music?.id) return <CardMusicView card={card} piece={music} />;
  // Has to come before the general audio case, which would also match. Only this embed takes
  // `embedReloads`, the counter behind a reload from the card's menu.
  if (audioEmbed?.provider === 'Spotify') {
    return (
      <SpotifyEmbed embed={audioEmbed} reloadToken={view.embedReloads} showInlineRetry={false} />
    );
  }
  // Any other audio provider gets a plain iframe with the height from the link facts, and a link
  // to its page below.
  if (audioEmbed) {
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
        <ExternalLink
          href={externalLink ?? undefined}
          className="mt-1 block w-fit text-hint text-muted hover:text-ink"
        >
          {audioEmbed.provider} ↗
        </ExternalLink>
      </>
    );
  }
  if (threadUrl) return <RedditEmbed url={threadUrl} />;
  if (threadsEmbedUrl) return <ThreadsEmbed url={threadsEmbedUrl} />;
  if (tweetId) return <TweetEmbed tweetId={tweetId} theme={card.darkMode ? 'dark' : 'light'} />;
  // Without a video, nothing is rendered.
  return video && <CardVideoView {...view} video={video} />;
}
