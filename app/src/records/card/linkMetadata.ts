import { isRecord } from '../../utils/isRecord';
import { readFields } from '../read/readFields';

/** What is known of the page behind a card's link. Every field may be missing. */
export type LinkMetadata = {
  title?: string;
  description?: string | null;
  /** An icon, a cover or a thumbnail. */
  icon?: string;
  domain?: string;
  titleSource?: 'page';
  /** The user wrote the title, so nothing that is fetched takes its place. */
  titleEdited?: boolean;
  /** False for a placeholder and for an attempt that found nothing. */
  isFetched?: boolean;
  failureReason?: LinkFailure;
  lastFetchAttemptAt?: number;
  bossResolverVersion?: number;
  xiachufangResolverVersion?: number;
  /** Music: 0 playlist, 1 album, 2 song, 3 radio station. */
  numericType?: number;
  netEaseInfo?: MusicLink;
  artist?: string;
  year?: string;
  /** A short video address, and the page that it led to. */
  shortSourceUrl?: string;
  resolvedUrl?: string;
};

export type LinkFailure = 'not_found' | 'rate_limit' | 'timeout' | 'network';

/**
 * Cards and all that is known of links share one small storage, where a hundred icons written out in full
 * would leave no room for a word.
 */
export const readLinkMetadata = (stored: unknown): LinkMetadata | undefined =>
  isRecord(stored) ? readFields<LinkMetadata>(stored, { icon: aShortIcon }) : undefined;

const aShortIcon = (icon: unknown) =>
  typeof icon === 'string' && icon.length > LONGEST_ICON ? undefined : icon;
const LONGEST_ICON = 2000;

/** A short link names no piece of music by itself: it has to be followed first. */
export type MusicLink = { id: string; type: number } | { id: null; type: 2; isShort: true };

export type VideoLink = { type: 'youtube' | 'bilibili'; id: string };
