/*
 * Builds a card's first record from the address alone, without a request. The kinds of link are
 * checked in turn, from special sites over videos and music to any other page, and the first match
 * decides the title, icon and domain. Every placeholder has `isFetched: false`, which a cached
 * record laid over it may change.
 */
import type { LinkMetadata } from '../../records/card/linkMetadata';
import {
  BILIBILI_DOMAIN,
  getSiteName,
  MUSIC_DOMAIN,
  parseUrl,
  YOUTUBE_DOMAIN,
} from '../../records/media/mediaHosts';
import { MUSIC_SERVICE_FAVICON_URL, parseMusicLink } from '../../records/media/musicLinks';
import { parseVideoLink } from '../../records/media/videoLinks';
import {
  GLOBAL_VIDEO_PLACEHOLDER_TITLE,
  VIDEO_PLACEHOLDER_TITLE,
} from '../../records/media/videoMetadata';
import { i18n } from '../../services/i18n';
import { getFaviconUrl } from './getFaviconUrl';
import { isJobSiteUrl, JOB_SITE_BRAND, JOB_SITE_DOMAIN, JOB_SITE_ICON_URL } from './jobSite';
import { getCachedLinkMetadata } from './metadataCache';
import { isRecipeSiteUrl, RECIPE_SITE_BRAND, RECIPE_SITE_DOMAIN } from './recipeSite';

/**
 * What a new card shows at once: the cached metadata, over a placeholder, since not every cached record
 * has an icon.
 */
export function getFirstLinkMetadata(address: string): LinkMetadata | null {
  const placeholder = getPlaceholderLinkMetadata(address);
  // The cached record comes last so that its fields win. If nothing is cached, the spread adds
  // nothing.
  return placeholder && { ...placeholder, ...getCachedLinkMetadata(address) };
}

/** What a new card shows until its link has been read. Null if the text is no link. */
export function getPlaceholderLinkMetadata(address: string): LinkMetadata | null {
  const url = parseUrl(address);
  if (!url) return null;
  const host = getSiteName(url);
  const icon = getFaviconUrl(url.hostname) ?? '';
  const video = parseVideoLink(url);
  const music = parseMusicLink(address);
  if (isJobSiteUrl(url)) {
    return {
      title: JOB_SITE_BRAND,
      icon: JOB_SITE_ICON_URL,
      description: address,
      domain: JOB_SITE_DOMAIN,
      isFetched: false,
    };
  }
  if (isRecipeSiteUrl(url)) {
    return {
      title: RECIPE_SITE_BRAND,
      icon,
      description: address,
      domain: RECIPE_SITE_DOMAIN,
      isFetched: false,
    };
  }
  // Must come before the general video case, which labels every remaining video with the YouTube
  // domain.
  if (video?.type === 'bilibili') {
    return {
      title: VIDEO_PLACEHOLDER_TITLE,
      icon,
      description: address,
      domain: BILIBILI_DOMAIN,
      isFetched: false,
    };
  }
  if (video) {
    return {
      title: GLOBAL_VIDEO_PLACEHOLDER_TITLE,
      icon,
      description: i18n.t('pasteBoard.metadata.resolvingVideo'),
      domain: YOUTUBE_DOMAIN,
      isFetched: false,
    };
  }
  // Type and identity are already known from the address, so the card can be treated as music
  // before anything is fetched.
  if (music) {
    return {
      title: i18n.t('media.netease.brand'),
      icon: MUSIC_SERVICE_FAVICON_URL,
      description: i18n.t('pasteBoard.metadata.resolvingMusic'),
      domain: MUSIC_DOMAIN,
      numericType: music.type,
      netEaseInfo: music,
      isFetched: false,
    };
  }
  // An address without a host gets the translated word for a link as its title.
  const title = host || i18n.t('pasteBoard.item.link');
  return { title, icon, description: null, domain: host, isFetched: false };
}
