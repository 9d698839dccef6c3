import type { BoardItem, BoardItemId } from '../../records/card/boardItem';
import { createTextCard } from '../../records/card/createTextCard';
import { getCardLink } from '../../records/card/linkFacts';
import type { LinkMetadata } from '../../records/card/linkMetadata';
import { parseUrl } from '../../records/media/mediaHosts';
import { extractMusicUrl } from '../../records/media/musicLinks';
import { parseReferenceUrl } from '../../records/reference/referenceLinks';
import { extractUrl, isLikelyImageUrl } from '../../utils/urlUtils';

type CaptureDetails = {
  id: BoardItemId;
  now: string;
  partition?: string;
  /** What is known of a link, or stands in for it. */
  describeLink: (link: string) => LinkMetadata | null;
  /** What a picture is called whose address has no name. */
  imageName: string;
};

/** A text that holds the address of a picture becomes that picture. Null for a text without words. */
export function createCapturedCard(text: string, details: CaptureDetails): BoardItem | null {
  const { id, now, partition, describeLink, imageName } = details;
  const written = decode(extractMusicUrl(text) ?? extractUrl(text));
  if (written && isLikelyImageUrl(written)) {
    return {
      id,
      type: 'image',
      content: written,
      filename: nameImage(written) || imageName,
      sourceUrl: written,
      createdAt: now,
      updatedAt: now,
      pinned: false,
      ...(partition !== undefined && { partition }),
    };
  }
  const link = decode(getCardLink(text));
  const metadata = link && !parseReferenceUrl(link) ? describeLink(link) : null;
  return createTextCard(text, { id, now, partition, metadata: metadata ?? undefined });
}

/** Copied from the source of a page, an address is written like this. */
const decode = (link: string | null) => link?.replaceAll('&amp;', '&') ?? null;

function nameImage(address: string): string {
  const [path = '', query] = address.split('?');
  const { pathname, searchParams } = parseUrl(address) ?? {
    pathname: path,
    searchParams: new URLSearchParams(query),
  };
  const name = pathname.split('/').at(-1)?.trim() ?? '';
  const format = searchParams.get('format') || searchParams.get('fm');
  return name && format && !name.includes('.') ? `${name}.${format}` : name;
}
