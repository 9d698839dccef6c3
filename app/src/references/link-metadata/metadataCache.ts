import { type LinkMetadata, readLinkMetadata } from '../../records/card/linkMetadata';
import { parseUrl } from '../../records/media/mediaHosts';
import { normalizeMusicUrl, parseMusicLink } from '../../records/media/musicLinks';
import { buildVideoPageUrl, parseVideoLink } from '../../records/media/videoLinks';
import { mapOf } from '../../records/read/readFields';
import { parseOr, readText, writeText } from '../../storage/storedText';

/** The cached metadata of links, for all cards and windows. */
const CACHE_KEY = 'nefo-link-metadata';

/**
 * All keys under which the metadata of an address is cached. The last key is the same for all addresses
 * of the same page.
 */
export function getMetadataCacheKeys(address: unknown): string[] {
  if (typeof address !== 'string' || !address) return [];
  const url = parseUrl(address);
  if (!url) return [address];
  const page = new URL(url);
  // Some sites have all of their pages behind the "#".
  if (!/^#!?\//.test(page.hash)) page.hash = '';
  const video = parseVideoLink(url);
  const music = parseMusicLink(address)?.id && normalizeMusicUrl(address);
  const shared = video ? buildVideoPageUrl(video) : music;
  return [...new Set([address, page.href, ...(shared ? [shared] : [])])];
}

export function getCanonicalMetadataKey(address: string): string {
  return getMetadataCacheKeys(address).at(-1) ?? address;
}

export function getCachedLinkMetadata(address: string): LinkMetadata | null {
  const cache = readCache();
  const key = getMetadataCacheKeys(address).find((key) => Object.hasOwn(cache, key));
  return (key && cache[key]) || null;
}

/** Caches the metadata of a link, without the reason of a failure, which belongs to a single request. */
export function cacheLinkMetadata(address: string, { failureReason, ...metadata }: LinkMetadata) {
  const added = Object.fromEntries(getMetadataCacheKeys(address).map((key) => [key, metadata]));
  try {
    writeText(CACHE_KEY, JSON.stringify({ ...readCache(), ...added }));
  } catch (error) {
    // If the storage is full, the card still gets its metadata.
    console.warn('Could not remember a link:', error);
  }
}

function readCache(): Record<string, unknown> {
  const cache = parseOr<unknown>(readText(CACHE_KEY), null);
  return (mapOf(readLinkMetadata)(cache) ?? {}) as Record<string, LinkMetadata>;
}
