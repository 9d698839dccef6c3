import { isRecord } from '../../utils/isRecord';
import { dropEndMarks, extractUrl, sanitizeExternalUrl } from '../../utils/urlUtils';
import { type AudioEmbed, getAudioEmbed } from '../media/audioEmbeds';
import { parseUrl } from '../media/mediaHosts';
import { extractMusicUrl, parseMusicLink } from '../media/musicLinks';
import { getCanonicalThreadUrl, getThreadsEmbedUrl, getTweetId } from '../media/postLinks';
import { parseVideoLink } from '../media/videoLinks';
import { perObject } from '../perObject';
import { parseReferenceUrl, type ReferenceTarget } from '../reference/referenceLinks';
import type { BoardItem } from './boardItem';
import type { MusicLink, VideoLink } from './linkMetadata';

/** What a card is follows from the links in its text alone. */
export type LinkFacts = {
  /** More than one address, so that none of them stands for the card. */
  isMultiLink: boolean;
  /** Cards or tasks are named in the text. */
  hasReferences: boolean;
  /** The address that stands for the card: see `getCardLink`. */
  primaryLink: string | null;
  /** The primary link is nothing outside, but a card or task. */
  reference: ReferenceTarget | null;
  /** The primary link as it may be opened. */
  externalLink: string | null;
  video: VideoLink | null;
  music: MusicLink | null;
  audioEmbed: AudioEmbed | null;
  tweetId: string | null;
  threadsEmbedUrl: string | null;
  threadUrl: string | null;
  /** The text is the primary link and nothing else. */
  isLinkOnly: boolean;
  /** The card shows more than its text: a player, a post or what is known of the page. */
  isRichLink: boolean;
};

export const readLinkFacts = perObject((item: BoardItem): LinkFacts => {
  const { metadata } = item;
  // A drawing in an image card may name addresses in its code, and a photo is millions of characters.
  const content = /^data:/i.test(item.content) && item.type === 'image' ? '' : item.content;
  const links = listLinks(content);
  const references = links.filter((link) => parseReferenceUrl(link));
  const primaryLink = getCardLink(content);
  const url = parseUrl(primaryLink) ?? primaryLink;
  const reference = parseReferenceUrl(primaryLink);
  const externalLink = reference ? null : sanitizeExternalUrl(primaryLink);
  const video = parseVideoLink(url);
  const music = parseMusicLink(primaryLink);
  const audioEmbed = getAudioEmbed(url);
  const threadUrl = getCanonicalThreadUrl(url);
  // A link to music may be written without its `https://`.
  const isLinkOnly = primaryLink?.endsWith(content.trim()) ?? false;
  return {
    isMultiLink: item.type === 'text' && links.length - references.length > 1,
    hasReferences: references.length > 0,
    primaryLink,
    reference,
    externalLink,
    video,
    // What a card knows outlives a change of its text, so it only completes a short link.
    music: music?.id === null ? (readMusicLink(metadata?.netEaseInfo) ?? music) : music,
    audioEmbed,
    tweetId: getTweetId(url),
    threadsEmbedUrl: getThreadsEmbedUrl(url),
    threadUrl,
    isLinkOnly,
    isRichLink:
      externalLink !== null &&
      Boolean(isLinkOnly || metadata || video || music || audioEmbed || threadUrl),
  };
});

/**
 * The link that stands for a text: its first one to music, else its first one. What a sentence or a
 * Markdown link puts right behind an address is no part of it.
 */
export function getCardLink(text: string): string | null {
  const written = extractUrl(text) ?? '';
  return extractMusicUrl(text) ?? trimLink(written, text.slice(0, text.indexOf(written)));
}

/** Each address that is written out in the text, once. */
function listLinks(text: string): string[] {
  const links = text.matchAll(
    /(?<![a-z\d+.-])[\d+.-]*([a-z][a-z\d+.-]*:\/\/[^\s<>()[\]"'，。；！？、]+)/gi,
  );
  return [
    ...new Set(
      Array.from(links, ({ 1: link = '', index }) => dropEndMarks(link, text.slice(0, index))),
    ),
  ];
}

const BRACKETS = '()[]（）【】《》「」『』“”';

function trimLink(written: string, before: string): string | null {
  const [address = ''] = written.split(/[<>"，。；！？、]/, 1);
  const link = dropEndMarks(address.slice(0, findUnopened(address)), before);
  return /:\/\/./.test(link) ? link : null;
}

/** Where a bracket closes that did not open in the address: it belongs to the text around. */
function findUnopened(address: string): number | undefined {
  const open: string[] = [];
  for (const { 0: bracket, index } of address.matchAll(/[()[\]（）【】《》「」『』“”]/g)) {
    const place = BRACKETS.indexOf(bracket);
    if (place % 2 === 0) open.push(bracket);
    else if (open.pop() !== BRACKETS[place - 1]) return index;
  }
}

/** What was found out about a short link. */
export function readMusicLink(stored: unknown): MusicLink | null {
  if (!isRecord(stored) || !/^\d+$/.test(String(stored.id))) return null;
  return { id: String(stored.id), type: typeof stored.type === 'number' ? stored.type : 2 };
}
