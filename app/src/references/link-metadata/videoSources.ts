/*
 * Supplies link metadata for video addresses through two sources, told apart by the type that
 * `parseVideoLink` gives. The first leaves the lookup to `fetchVideoMetadata`. The second asks the
 * site through the desktop bridge, falls back to `resolveLinkMetadata`, and puts a placeholder in
 * place of a title that isn't useful. Neither source keeps state between calls.
 */
import { getDesktopBridge } from '../../bridge/pageHost';
import type { LinkMetadata } from '../../records/card/linkMetadata';
import { isUsefulLinkTitle } from '../../records/card/linkTitles';
import { YOUTUBE_DOMAIN, YOUTUBE_ORIGIN } from '../../records/media/mediaHosts';
import { parseVideoLink } from '../../records/media/videoLinks';
import {
  GLOBAL_VIDEO_PLACEHOLDER_TITLE,
  hasResolvedVideoMetadata,
} from '../../records/media/videoMetadata';
import { i18n } from '../../services/i18n';
import { isRecord } from '../../utils/isRecord';
import { fetchVideoMetadata } from './fetchVideoMetadata';
import { getFaviconUrl } from './getFaviconUrl';
import type { LinkSource } from './linkSource';
import { shouldFetchLinkMetadata } from './mergeMetadata';
import { resolveLinkMetadata } from './resolveLinkMetadata';

export const videos: LinkSource = {
  knows: (url) => parseVideoLink(url)?.type === 'bilibili',
  isStale: (metadata) => !hasResolvedVideoMetadata(metadata),
  async fetch(address, { signal, forceRefresh }) {
    const found = await fetchVideoMetadata({
      signal,
      forceRefresh,
      videoId: parseVideoLink(address)?.id ?? '',
      fallbackUrl: address,
      desktopFetchUrlInfo: getDesktopBridge()?.fetchUrlInfo,
      logger: console,
    });
    // The spread comes last, so an `isFetched` in the found metadata wins over the default here. A
    // null result is passed on as it is.
    return found && { isFetched: true, ...found };
  },
};

export const globalVideos: LinkSource = {
  knows: (url) => parseVideoLink(url)?.type === 'youtube',
  isStale: (metadata, address) => shouldFetchLinkMetadata(metadata, address),
  async fetch(address, request) {
    // The general lookup runs only if the site's answer is null, and only it receives `request`.
    // `failureReason` is taken out of `found` because the result carries it under a condition of
    // its own.
    const { failureReason, ...found } = (await askVideoSite(address)) ?? {
      ...(await resolveLinkMetadata(address, request)),
    };
    const isFetched = isUsefulLinkTitle(found, address);
    // Without an author the filter drops the empty part, so the placeholder stands alone, with no
    // separator after it.
    const description = isFetched
      ? [GLOBAL_VIDEO_PLACEHOLDER_TITLE, found.description].filter(Boolean).join(' · ')
      : i18n.t('pasteBoard.metadata.youtubeVideo');
    return {
      title: isFetched ? found.title : GLOBAL_VIDEO_PLACEHOLDER_TITLE,
      icon: found.icon ?? getFaviconUrl(YOUTUBE_DOMAIN) ?? '',
      description,
      domain: YOUTUBE_DOMAIN,
      isFetched,
      ...(!isFetched && !getDesktopBridge() && failureReason && { failureReason }),
      lastFetchAttemptAt: Date.now(),
    };
  },
};

/** Asks the video site itself, which only the desktop application can do. */
async function askVideoSite(address: string): Promise<LinkMetadata | null> {
  // The parameters are encoded, so a `?` or `&` in the address stays part of `url`.
  const query = new URLSearchParams({ url: address, format: 'json' });
  const answer = await getDesktopBridge()?.fetchUrlInfo?.(`${YOUTUBE_ORIGIN}/oembed?${query}`);
  if (!isRecord(answer) || typeof answer.title !== 'string') return null;
  const { title, author_name: author, thumbnail_url: cover } = answer;
  return {
    title,
    description: typeof author === 'string' ? author : '',
    ...(typeof cover === 'string' && { icon: cover }),
  };
}
