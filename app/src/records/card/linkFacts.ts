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

/** What a card shows besides its text, which follows from the links in its text. */
export type LinkFacts = {
  /** Whether there is more than one address, so that none of them stands for the card. */
  isMultiLink: boolean;
  /** Whether the text has links to cards or tasks. */
  hasReferences: boolean;
  /** The address that stands for the card. `getCardLink` chooses it. */
  primaryLink: string | null;
  /** The card or task to which the primary link leads. Null for links to other sites. */
  reference: ReferenceTarget | null;
  /** The primary link if it may be opened. Null for a link to a card or task. */
  externalLink: string | null;
  video: VideoLink | null;
  music: MusicLink | null;
  audioEmbed: AudioEmbed | null;
  tweetId: string | null;
  threadsEmbedUrl: string | null;
  threadUrl: string | null;
  /** Whether the text is nothing but the primary link. */
  isLinkOnly: boolean;
  /** Whether the card shows more than its text: a player, a post or the title of the page. */
  isRichLink: boolean;
  /** Whether the card shows its primary link, with a title, below the text. */
  showsLink: boolean;
};

export const readLinkFacts = perObject((item: BoardItem): LinkFacts => {
  const { metadata } = item;
  // Image data can be long, and may contain addresses that aren't links.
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
  // A link to music may be written without `https://`. Chinese words right behind an address look like a part of it.
  const isLinkOnly = Boolean(primaryLink?.endsWith(content.trim())) && !/\p{sc=Han}/u.test(content);
  const isMultiLink = item.type === 'text' && links.length - references.length > 1;
  return {
    isMultiLink,
    hasReferences: references.length > 0,
    primaryLink,
    reference,
    externalLink,
    video,
    // The stored metadata may belong to an earlier link of the card, so it is used only if a short link
    // doesn't name its music.
    music: music?.id === null ? (readMusicLink(metadata?.netEaseInfo) ?? music) : music,
    audioEmbed,
    tweetId: getTweetId(url),
    threadsEmbedUrl: getThreadsEmbedUrl(url),
    threadUrl,
    isLinkOnly,
    isRichLink:
      externalLink !== null &&
      Boolean(isLinkOnly || metadata || video || music || audioEmbed || threadUrl),
    showsLink: externalLink !== null && !isMultiLink,
  };
});

/**
 * The link that stands for a text: the first one to music, or else the first one. Punctuation and
 * Markdown directly behind an address don't belong to it.
 */
export function getCardLink(text: string): string | null {
  const written = extractUrl(text) ?? '';
  return extractMusicUrl(text) ?? trimLink(written, text.slice(0, text.indexOf(written)));
}

/** Returns each address in the text once. */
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

/**
 * The position of the first bracket that closes without being opened in the address. It belongs to the
 * text around the address.
 */
function findUnopened(address: string): number | undefined {
  const open: string[] = [];
  for (const { 0: bracket, index } of address.matchAll(/[()[\]（）【】《》「」『』“”]/g)) {
    const place = BRACKETS.indexOf(bracket);
    if (place % 2 === 0) open.push(bracket);
    else if (open.pop() !== BRACKETS[place - 1]) return index;
  }
}

/** Reads the stored target of a short link. */
export function readMusicLink(stored: unknown): MusicLink | null {
  if (!isRecord(stored) || !/^\d+$/.test(String(stored.id))) return null;
  return { id: String(stored.id), type: typeof stored.type === 'number' ? stored.type : 2 };
}
