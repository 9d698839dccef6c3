import type { LinkFacts } from '../../records/card/linkFacts';
import { BoardReferenceLink } from '../../references/chips/BoardReferenceLink';
import { TaskReferenceLink } from '../../references/chips/TaskReferenceLink';
import { lazyWithRetry } from '../../services/lazyWithRetry';
import type { BoardCardProps } from '../boardProps';
import { CardLinkView } from './CardLinkView';
import { CardText } from './CardText';

export type CardViewProps = {
  card: BoardCardProps;
  facts: LinkFacts;
  /** There is room for larger letters. */
  isWide: boolean;
  /** Grows whenever the streaming service's frame shall load anew. */
  embedReloads: number;
};

/** What a text card shows: a player, a post, a page or the text itself. */
export function CardContentView(view: CardViewProps) {
  const { card, facts, isWide } = view;
  // Names of cards and tasks only show in Markdown, and a link is shown below its text.
  const text = <CardText {...card} isWide={isWide} isPlain={!facts.hasReferences} />;
  if (facts.isMultiLink) return text;
  if (facts.isLinkOnly && facts.reference) {
    const { primaryLink, reference } = facts;
    if (reference.kind === 'board') return <BoardReferenceLink href={primaryLink ?? ''} />;
    return (
      <TaskReferenceLink id={reference.sourceId} href={primaryLink ?? ''} showDetail={false}>
        {primaryLink ?? ''}
      </TaskReferenceLink>
    );
  }
  if (!facts.externalLink) return <CardText {...card} isWide={isWide} />;

  const { music, video, audioEmbed, tweetId, threadUrl, threadsEmbedUrl } = facts;
  const hasMedia = music?.id || video || audioEmbed || tweetId || threadUrl || threadsEmbedUrl;
  return (
    <>
      {!facts.isLinkOnly && <div className="mb-3">{text}</div>}
      {hasMedia ? <CardMediaView {...view} /> : <CardLinkView {...view} />}
    </>
  );
}

/** Until the players are there, the link can be followed. */
const CardMediaView = lazyWithRetry(() => import('./CardMediaView'), 'card-media', CardLinkView);
