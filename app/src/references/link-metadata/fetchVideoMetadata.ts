import type { LinkMetadata } from '../../records/card/linkMetadata';
import { buildVideoApiUrl } from '../../records/media/videoLinks';
import { hasResolvedVideoMetadata, parseVideoApiResponse } from '../../records/media/videoMetadata';
import { getWebUrl } from '../../services/getWebUrl';
import { settings } from '../../services/settings';
import { getCommonFailureReason, getFailureReason } from './failureReason';
import { getJsonWithTimeout } from './getJsonWithTimeout';

type VideoRequest = {
  videoId: string;
  /** Used as the description of a video that has none. */
  fallbackUrl?: string;
  signal?: AbortSignal | null;
  /** Asks the video site directly, which only the desktop application can do. */
  desktopFetchUrlInfo?: (address: string) => Promise<unknown>;
  forceRefresh?: boolean;
  fetchImpl?: typeof fetch;
  logger?: Pick<Console, 'warn'>;
};

/**
 * Fetches title and cover of a video from the first source that knows both. Null if none does and the
 * reason is unknown.
 */
export async function fetchVideoMetadata({
  videoId,
  fallbackUrl = '',
  signal,
  desktopFetchUrlInfo,
  forceRefresh = false,
  fetchImpl,
  logger,
}: VideoRequest): Promise<LinkMetadata | null> {
  const address = buildVideoApiUrl(videoId);
  if (!address) return null;
  const { pathname, search } = new URL(address);
  const refresh = forceRefresh ? '&refresh=1' : '';
  const ask = (from: string, timeoutMs: number) =>
    getJsonWithTimeout(from, { timeoutMs, signal, fetchImpl });
  const read = async (answer: Promise<unknown>) => {
    const metadata = parseVideoApiResponse(await answer, fallbackUrl);
    if (metadata && hasResolvedVideoMetadata(metadata)) return metadata as LinkMetadata;
    throw new Error('The answer lacks title or cover');
  };

  const failures: unknown[] = [];
  const sources = [
    desktopFetchUrlInfo && (() => desktopFetchUrlInfo(address)),
    // Outside of a page, for example in a script, there is no web service of the same site.
    typeof document !== 'undefined' &&
      (() => ask(getWebUrl(`/api/bilibili-proxy${pathname}${search}${refresh}`), 5500)),
  ];
  for (const source of sources) {
    if (signal?.aborted) return null;
    if (!source) continue;
    try {
      return await read(source());
    } catch (error) {
      failures.push(error);
      if (!signal?.aborted) logger?.warn('Could not read about the video', error);
    }
  }
  if (signal?.aborted) return null;
  try {
    const encoded = encodeURIComponent(address);
    return await Promise.any(settings.proxyUrls.map((proxy) => read(ask(proxy + encoded, 2200))));
  } catch (error) {
    failures.push(...(error as AggregateError).errors);
  }
  const failureReason = getCommonFailureReason(failures.map(getFailureReason));
  return failureReason && !signal?.aborted ? { isFetched: false, failureReason } : null;
}
