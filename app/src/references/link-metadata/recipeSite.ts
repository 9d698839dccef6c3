/*
 * Reads recipes from the mobile page, through the desktop application's reader if there is one and
 * then through the app's proxy, and leaves the rest to the general sources. Whatever source
 * answers, `applyRecipeFallback` judges the title, fills gaps with the brand and the address, and
 * stamps the record with the resolver version. Its `isFetched` then steers the flow: only a useful
 * result ends the search early, apart from a recipe reported as not found.
 */
import type { LinkMetadata } from '../../records/card/linkMetadata';
import { isOnDomain, parseWebUrl } from '../../records/media/mediaHosts';
import { getWebUrl } from '../../services/getWebUrl';
import { isRecord } from '../../utils/isRecord';
import { getFaviconUrl } from './getFaviconUrl';
import { getTextWithTimeout } from './getJsonWithTimeout';
import { attempt } from './linkAttempts';
import type { LinkSource } from './linkSource';
import { isLongAgo } from './mergeMetadata';
import { fetchPage, type PageRequest, parsePage, toText } from './parsePage';
import { resolveLinkMetadata } from './resolveLinkMetadata';
import { createTitleRules } from './siteTitles';

export const RECIPE_SITE_BRAND = '下厨房';
export const RECIPE_SITE_DOMAIN = 'xiachufang.com';

/** Records that an older version of these rules has read are fetched again, unless they have a title. */
const RECIPE_RESOLVER_VERSION = 3;

const CAPTCHA = /滑动.*验证|请.*验证|安全验证|人机验证|验证码|访问受限|captcha|access denied/i;

/**
 * The captcha pattern may match anywhere in a title, while the others must match the whole of it.
 * So "404 Not Found" and a bare number are refused, but a recipe whose name merely contains a
 * number is not.
 */
export const { clean: cleanRecipeTitle, isUseful: isUsefulRecipeTitle } = createTitleRules(
  '下厨房|xiachufang(?:\\.com)?',
  new RegExp(
    `${CAPTCHA.source}|^(?:下厨房.*|\\d+|页面不存在|菜谱不存在|内容不存在|菜谱已删除|not found|登录|40[34].*)$`,
    'i',
  ),
);

export const isCaptchaTitle = (title: unknown) => CAPTCHA.test(String(title ?? ''));

export function isRecipeSiteUrl(address: unknown): boolean {
  const url = parseWebUrl(address);
  return url !== null && isOnDomain(url, RECIPE_SITE_DOMAIN);
}

/** Completes the metadata of a recipe that couldn't be read. Returns that of other sites unchanged. */
export function applyRecipeFallback(
  record: LinkMetadata,
  address: string,
  now = Date.now(),
): LinkMetadata {
  if (!isRecipeSiteUrl(address)) return record;
  const isUseful = isUsefulRecipeTitle(record, address);
  // Cleaning would alter a title that the user typed, so an edited one is taken as it is.
  const title = record.titleEdited ? record.title : cleanRecipeTitle(record.title);
  return {
    ...record,
    title: isUseful ? title : RECIPE_SITE_BRAND,
    description: isUseful ? record.description : address,
    domain: RECIPE_SITE_DOMAIN,
    xiachufangResolverVersion: RECIPE_RESOLVER_VERSION,
    isFetched: isUseful,
    lastFetchAttemptAt: now,
  };
}

export function shouldResolveRecipeMetadata(
  metadata: LinkMetadata | null | undefined,
  address: string,
  now = Date.now(),
): boolean {
  if (!isRecipeSiteUrl(address) || isUsefulRecipeTitle(metadata, address)) return false;
  const { xiachufangResolverVersion, isFetched, title } = metadata ?? {};
  // This also holds for a missing record, which has no version.
  if (xiachufangResolverVersion !== RECIPE_RESOLVER_VERSION) return true;
  // A fetched record with a captcha title is retried at once, others only after some time.
  return (isFetched && isCaptchaTitle(title)) || isLongAgo(metadata, now);
}

export function parseRecipePage(html: string, pageUrl: string): LinkMetadata {
  const page = parsePage(html, pageUrl);
  const recipe = page.thing('Recipe');
  // The image may be a single value or a list, and flattening gives the first in both cases.
  const [image] = [recipe?.image].flat();
  // `picture` falls back on the page's og:image only for undefined, so a null image is turned into
  // that.
  const icon = page.picture(isRecord(image) ? image.url : (image ?? undefined));
  // `||` is needed here because a missing name gives an empty string, which `??` would accept.
  const title = toText(recipe?.name) || page.meta('og:title') || page.text('h1') || page.title;
  return {
    title: cleanRecipeTitle(title),
    description:
      toText(recipe?.description) || page.meta('og:description', 'description') || pageUrl,
    ...(icon && { icon }),
  };
}

/** Null if only the general sources may know more. */
export async function resolveRecipeMetadata(
  address: string,
  { fetchHtml, forceRefresh, ...request }: PageRequest = {},
): Promise<LinkMetadata | null> {
  // "/recipe/1234/" gives "1234". Other pages of the site have no id here and go to the general
  // sources.
  const id = parseWebUrl(address)?.pathname.match(/^\/recipe\/(\d+)\/?$/)?.[1];
  if (!id || !isRecipeSiteUrl(address) || request.signal?.aborted) return null;
  const page = `https://m.${RECIPE_SITE_DOMAIN}/recipe/${id}/`;
  // Pictures are resolved against the mobile page that was read, but the title is judged, and the
  // description filled in, with the card's own address.
  const read = (html: string | null) =>
    html === null ? null : applyRecipeFallback(parseRecipePage(html, page), address);

  const cache = forceRefresh ? 'no-store' : undefined;
  const shown = fetchHtml && read(await fetchPage(fetchHtml, page, { ...request, cache }));
  if (request.signal?.aborted) return null;
  if (shown?.isFetched) return shown;

  const from = getWebUrl(`/api/xiachufang-proxy/recipe/${id}`);
  // The time makes the address unique, so a forced refresh can't be answered from a cache keyed by
  // address.
  const asked = forceRefresh ? `${from}?refresh=${Date.now()}` : from;
  const options = { ...request, timeoutMs: 15_000, cache: 'no-store' } as const;
  const found = await attempt(async () => read(await getTextWithTimeout(asked, options)), true);
  if (request.signal?.aborted) return null;
  // The recipe is gone, so a record with the brand as title is returned, which keeps the general
  // sources from being asked.
  if (found?.failureReason === 'not_found') return applyRecipeFallback(found, address);
  return found?.isFetched ? found : null;
}

export const recipes: LinkSource = {
  knows: isRecipeSiteUrl,
  isStale: shouldResolveRecipeMetadata,
  async fetch(address, request) {
    const found =
      (await resolveRecipeMetadata(address, request)) ??
      (await resolveLinkMetadata(address, request));
    const icon = getFaviconUrl(RECIPE_SITE_DOMAIN) ?? '';
    // The favicon stands first so that an icon that was found replaces it. Null from a cancelled
    // request is passed on.
    return found && { icon, ...applyRecipeFallback(found, address) };
  },
};
