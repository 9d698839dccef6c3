import { isRecord } from '../../utils/isRecord';
import { readFields } from '../read/readFields';

/** What is known of the page behind a card's link. Every field may be missing. */
export type LinkMetadata = {
  title?: string;
  description?: string | null;
  /** The address of an icon, a cover or a thumbnail. */
  icon?: string;
  domain?: string;
  titleSource?: 'page';
  /** Whether the user wrote the title. A fetched title doesn't replace it then. */
  titleEdited?: boolean;
  /** False for a placeholder, and after an attempt that found nothing. */
  isFetched?: boolean;
  failureReason?: LinkFailure;
  lastFetchAttemptAt?: number;
  bossResolverVersion?: number;
  xiachufangResolverVersion?: number;
  /** The kind of music: 0 playlist, 1 album, 2 song, 3 radio station. */
  numericType?: number;
  netEaseInfo?: MusicLink;
  artist?: string;
  year?: string;
  /** A short link to a video, and the page to which it leads. */
  shortSourceUrl?: string;
  resolvedUrl?: string;
};

export type LinkFailure = 'not_found' | 'rate_limit' | 'timeout' | 'network';

/**
 * Long icons are left out. They are data URLs, and a hundred of them would fill the page storage, which
 * the user's records need.
 */
export const readLinkMetadata = (stored: unknown): LinkMetadata | undefined =>
  isRecord(stored) ? readFields<LinkMetadata>(stored, { icon: aShortIcon }) : undefined;

const aShortIcon = (icon: unknown) =>
  typeof icon === 'string' && icon.length > LONGEST_ICON ? undefined : icon;
const LONGEST_ICON = 2000;

/** A short link doesn't name its music. Its target is known only after following it. */
export type MusicLink = { id: string; type: number } | { id: null; type: 2; isShort: true };

export type VideoLink = { type: 'youtube' | 'bilibili'; id: string };
