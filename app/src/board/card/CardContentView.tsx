import type { LinkFacts } from '../../records/card/linkFacts';
import { BoardReferenceLink } from '../../references/chips/BoardReferenceLink';
import { TaskReferenceLink } from '../../references/chips/TaskReferenceLink';
import { lazyWithRetry } from '../../services/lazyWithRetry';
import type { BoardCardProps } from '../cardProps';
import { hasTaskListMarkdown } from '../view/boardViewEntry';
import { CardLinkView } from './CardLinkView';
import { CardText } from './CardText';

export type CardViewProps = {
  card: BoardCardProps;
  facts: LinkFacts;
  /** Whether there is room for larger letters. */
  isWide: boolean;
  /** Counts up whenever the frame of the streaming service has to be loaded again. */
  embedReloads: number;
};

/** What a text card shows: a player, a post, a page or the text itself. */
export function CardContentView(view: CardViewProps) {
  const { metadata } = view.card.item;
  // The user named a link which is no longer in the text.
  const title = !view.facts.showsLink && metadata?.titleEdited && metadata.title;
  return (
    <>
      {title && (
        <div className="ph-no-capture mb-2 wrap-anywhere font-semibold text-body">{title}</div>
      )}
      <CardContent {...view} />
    </>
  );
}

function CardContent(view: CardViewProps) {
  const { card, facts, isWide } = view;
  // Beside links, the text is drawn as Markdown only if it mentions cards or tasks, whose names would
  // not show otherwise, or has boxes to tick. A single link is shown below the text, and several ones
  // stay as they were written.
  const isPlain = !facts.hasReferences && !hasTaskListMarkdown(card.item.content);
  const text = <CardText {...card} isWide={isWide} isPlain={isPlain} />;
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

/** The link is shown until the code of the players is loaded. */
const CardMediaView = lazyWithRetry(() => import('./CardMediaView'), 'card-media', CardLinkView);
