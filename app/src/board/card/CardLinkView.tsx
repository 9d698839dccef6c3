/*
 * Draws a link as a row with an icon, a title, a description and its source. Each text comes from
 * the stored metadata if it is filled there, and from the address otherwise, so the row can be
 * shown before anything is known of the page.
 */
import { ArrowUpRightIcon } from 'lucide-react';
import { useState } from 'react';
import { parseUrl } from '../../records/media/mediaHosts';
import { LinkIcon } from '../../ui/LinkIcon';
import { ExternalLink } from '../text/ExternalLink';
import type { CardViewProps } from './CardContentView';
import { filledText, getLinkIconUrl } from './cardMetadata';
import { MarqueeText } from './MarqueeText';
import { ResolvingNote } from './ResolvingNote';

/** A link, with what is known of its page. */
export function CardLinkView({ card, facts, isWide }: CardViewProps) {
  // Holds the address of the icon that failed instead of a mere flag, so that a different icon is
  // tried again. A broken icon leaves no gap and is not replaced by the general one, which is for
  // links without any icon.
  const [brokenIcon, setBrokenIcon] = useState<string>();
  const { item } = card;
  const { metadata } = item;
  const link = facts.externalLink ?? '';
  const icon = metadata ? getLinkIconUrl(item, link) : undefined;
  const description = filledText(metadata?.description);
  const title = filledText(metadata?.title) ?? link;
  // An address that cannot be parsed, or that has no host name, is used whole.
  const domain = filledText(metadata?.domain) ?? (parseUrl(link)?.hostname || link);
  // If the title is unknown, the domain was stored in its place, and the whole address is shown
  // below it.
  const source = title === domain ? link : domain;
  // Without metadata, the row has only the title line, which is then the link itself. A
  // description that equals the source is left out, so that the same text does not stand there
  // twice.
  return (
    <ExternalLink
      href={link}
      className="press flex min-h-13 items-center gap-3 rounded-note border border-line bg-sunken/60 p-2.5 hover:border-line-strong"
    >
      {icon ? (
        icon !== brokenIcon && (
          <img
            src={icon}
            alt=""
            referrerPolicy="no-referrer"
            loading="lazy"
            onError={() => setBrokenIcon(icon)}
            className="size-8 shrink-0 rounded-lg object-cover"
          />
        )
      ) : (
        <span className="grid size-8 shrink-0 place-items-center rounded-lg bg-accent-soft text-accent-ink">
          <LinkIcon url={link} />
        </span>
      )}
      <span className="min-w-0 grow">
        <span
          className={`analytics-card-title ph-no-capture block text-note ${isWide ? 'font-bold' : 'font-semibold'}`}
        >
          <MarqueeText>{title}</MarqueeText>
        </span>
        {metadata && (
          <>
            <ResolvingNote card={card} facts={facts} />
            {description && description !== PENDING && description !== source && (
              <span className="line-clamp-2 wrap-anywhere text-hint text-muted">{description}</span>
            )}
            <span className="line-clamp-2 wrap-anywhere text-hint text-muted">{source}</span>
          </>
        )}
      </span>
      <ArrowUpRightIcon className="size-4 shrink-0 text-faint" />
    </ExternalLink>
  );
}

/**
 * Older cards whose page was still being looked up hold the key of a translated text as their
 * description.
 */
const PENDING = 'pasteBoard.metadata.resolvingLink';
