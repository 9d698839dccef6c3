import type { BoardItem, BoardItemId } from '../../records/card/boardItem';
import { createTextCard } from '../../records/card/createTextCard';
import { getCardLink } from '../../records/card/linkFacts';
import type { LinkMetadata } from '../../records/card/linkMetadata';
import { parseUrl } from '../../records/media/mediaHosts';
import { parseReferenceUrl } from '../../records/reference/referenceLinks';
import { createUuid } from '../../utils/createUuid';
import { isLikelyImageUrl } from '../../utils/urlUtils';

type CaptureDetails = {
  id: BoardItemId;
  now: string;
  partition?: string;
  /** The known details of a link, or placeholders for them. */
  describeLink: (link: string) => LinkMetadata | null;
  /** The name for a picture whose address contains none. */
  imageName: string;
};

/**
 * Creates a card from a text. If the text contains the address of a picture, the card shows that
 * picture, and a line beside the address becomes its first thought. Null for an empty text.
 */
export function createCapturedCard(text: string, details: CaptureDetails): BoardItem | null {
  const { id, now, partition, describeLink, imageName } = details;
  const written = getCardLink(text) ?? '';
  // Addresses that were copied from the source of a page contain `&amp;` in place of `&`.
  const link = written.replaceAll('&amp;', '&');
  const remark = isLikelyImageUrl(link) ? readRemark(text, written) : null;
  if (remark !== null) {
    const thought = { id: createUuid(), content: remark, createdAt: now, updatedAt: now };
    return {
      id,
      type: 'image',
      content: link,
      filename: nameImage(link) || imageName,
      sourceUrl: link,
      createdAt: now,
      updatedAt: now,
      pinned: false,
      ...(remark && { thoughts: [thought] }),
      ...(partition !== undefined && { partition }),
    };
  }
  const metadata = link && !parseReferenceUrl(link) ? describeLink(link) : null;
  return createTextCard(text, { id, now, partition, metadata: metadata ?? undefined });
}

/**
 * The text around the address. Null for several lines, and if the address is a part of Markdown or
 * HTML.
 */
function readRemark(text: string, address: string): string | null {
  const [before = '', ...after] = text.split(address);
  const remark = (before + after.join(address)).trim();
  return /[(<"'=*_~`]$/.test(before) || /[\r\n]/.test(remark) ? null : remark.replace(/\s+/g, ' ');
}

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
