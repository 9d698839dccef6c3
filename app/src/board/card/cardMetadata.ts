import type { BoardItem } from '../../records/card/boardItem';
import type { LinkFacts } from '../../records/card/linkFacts';
import { FAVICON_SERVICE, MUSIC_DOMAIN } from '../../records/media/mediaHosts';
import { MUSIC_SERVICE_FAVICON_URL } from '../../records/media/musicLinks';
import { isNoteSiteUrl } from '../../records/media/postLinks';
import {
  GLOBAL_VIDEO_PLACEHOLDER_TITLE,
  VIDEO_PLACEHOLDER_TITLE,
} from '../../records/media/videoMetadata';
import NOTE_SITE_ICON_URL from './noteSite.svg';

/** Whether a card still shows placeholders, since the details of its link are not known yet. */
export function isCardMetadataResolving(
  { metadata }: BoardItem,
  { externalLink, video, music }: LinkFacts,
  /** The music service's name in the user's language, which serves as a placeholder for titles. */
  musicBrand: string,
): boolean {
  if (!externalLink) return false;
  if (metadata?.isFetched !== true) return true;
  const { title, icon } = metadata;
  if (video?.type === 'youtube') return !title || title === GLOBAL_VIDEO_PLACEHOLDER_TITLE;
  if (!music) return false;
  return (
    !title ||
    title === musicBrand ||
    title === MUSIC_DOMAIN ||
    typeof icon !== 'string' ||
    !icon ||
    isFaviconServiceIcon(icon) ||
    icon.includes(MUSIC_FAVICON)
  );
}

/** The title of a video, or nothing while only its placeholder is there. */
export function getVideoTitle({ metadata }: BoardItem): string | undefined {
  const title = filledText(metadata?.title);
  return title === VIDEO_PLACEHOLDER_TITLE || title === GLOBAL_VIDEO_PLACEHOLDER_TITLE
    ? undefined
    : title;
}

/** A video's cover. The field may hold the site's small icon instead, which is left out. */
export function getVideoCover({ metadata }: BoardItem): string | undefined {
  const icon = filledText(metadata?.icon);
  return isFaviconServiceIcon(icon) ? undefined : icon;
}

/**
 * The icon that is shown for a link, if there is a useful one. Note sites without an icon get a
 * fixed one.
 */
export function getLinkIconUrl({ metadata }: BoardItem, link: string | null): string | undefined {
  const icon = filledText(metadata?.icon);
  const isGuessed = isFaviconServiceIcon(icon);
  if (isNoteSiteUrl(link) && (!icon || isGuessed)) return NOTE_SITE_ICON_URL;
  return isGuessed && !filledText(metadata?.domain)?.includes('.') ? undefined : icon;
}

/** The value if it is a text with any characters. Cards that other programs wrote may hold anything. */
export function filledText(value: unknown): string | undefined {
  return typeof value === 'string' && value ? value : undefined;
}

function isFaviconServiceIcon(icon: string | undefined): boolean {
  return icon?.startsWith(FAVICON_SERVICE) ?? false;
}

/**
 * The address without protocol and subdomain, since older cards have the icon from another server
 * or without encryption.
 */
const MUSIC_FAVICON = MUSIC_SERVICE_FAVICON_URL.replace(/^https:\/\/[^.]+\./, '');
