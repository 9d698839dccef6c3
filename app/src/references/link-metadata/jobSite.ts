import type { LinkMetadata } from '../../records/card/linkMetadata';
import { isOnDomain, parseWebUrl, toPublicLink } from '../../records/media/mediaHosts';
import { askInTurn, fetchLinkMetadata, getPageService } from './linkAttempts';
import type { LinkSource } from './linkSource';
import { isLongAgo } from './mergeMetadata';
import { fetchPage, type PageRequest, parsePage, toText } from './parsePage';
import { createTitleRules } from './siteTitles';

export const JOB_SITE_ICON_URL = 'https://www.zhipin.com/favicon.ico';
export const JOB_SITE_BRAND = 'BOSS直聘';
export const JOB_SITE_DOMAIN = 'zhipin.com';

/** Records that an older version of these rules has read are fetched again. */
const JOB_RESOLVER_VERSION = 2;

export const { clean: cleanJobTitle, isUseful: isUsefulJobTitle } = createTitleRules(
  'BOSS\\s*直聘|zhipin(?:\\.com)?',
  /^BOSS\s*直聘|请稍候|验证|访问受限|访问异常|安全检查|登录|access denied|captcha|not found|403|404/i,
);

export function isJobSiteUrl(address: unknown): boolean {
  const url = parseWebUrl(address);
  return url !== null && isOnDomain(url, JOB_SITE_DOMAIN);
}

/**
 * The address of a job, which is the same for all pages that show it. Other pages of the site get their
 * public address.
 */
export function getCanonicalJobUrl(address: string): string | null {
  if (!isJobSiteUrl(address)) return null;
  const id = parseWebUrl(address)?.pathname.match(
    /^\/(?:mpa\/html\/weijd\/weijd-job|job_detail)\/([\w-]+)(?:\.html)?\/?$/,
  )?.[1];
  return id ? `https://www.${JOB_SITE_DOMAIN}/job_detail/${id}.html` : toPublicLink(address);
}

export function applyJobResult(
  record: LinkMetadata,
  address: string,
  now = Date.now(),
): LinkMetadata {
  const isUseful = isUsefulJobTitle(record, address);
  const title = record.titleEdited ? record.title : cleanJobTitle(record.title);
  return {
    ...record,
    title: isUseful ? title : JOB_SITE_BRAND,
    icon: JOB_SITE_ICON_URL,
    domain: JOB_SITE_DOMAIN,
    description: (isUseful && record.description) || address,
    isFetched: isUseful,
    bossResolverVersion: JOB_RESOLVER_VERSION,
    lastFetchAttemptAt: now,
  };
}

export function shouldResolveJobMetadata(
  metadata: LinkMetadata | null | undefined,
  address: string,
  now = Date.now(),
): boolean {
  if (!isJobSiteUrl(address)) return false;
  const { bossResolverVersion, icon } = metadata ?? {};
  if (bossResolverVersion !== JOB_RESOLVER_VERSION || icon !== JOB_SITE_ICON_URL) return true;
  return !isUsefulJobTitle(metadata, address) && isLongAgo(metadata, now);
}

export function parseJobPage(html: string, address: string): LinkMetadata {
  const page = parsePage(html, address);
  const title =
    toText(page.thing('JobPosting')?.title) ||
    page.text(SMALL_PAGE_TITLE) ||
    page.meta('og:title', 'twitter:title') ||
    page.text('.job-name h1, h1') ||
    page.title;
  const description = page.meta('og:description', 'description');
  return applyJobResult({ title, description }, address);
}

/** Null only for links to other sites and for cancelled requests. */
export async function resolveJobMetadata(
  address: string,
  { fetchHtml, ...request }: PageRequest = {},
): Promise<LinkMetadata | null> {
  const isSmall = SMALL_PAGE.test(parseWebUrl(address)?.pathname ?? '');
  const page = isSmall ? toPublicLink(address) : getCanonicalJobUrl(address);
  if (!page || !isJobSiteUrl(address) || request.signal?.aborted) return null;
  const sources = [
    fetchHtml &&
      (async () => {
        const html = await fetchPage(fetchHtml, page, request);
        return html === null ? null : parseJobPage(html, address);
      }),
    fetchLinkMetadata,
    getPageService(15_000, isSmall ? SMALL_PAGE_TITLE : undefined),
  ];
  const found = await askInTurn(sources, page, request, (found) =>
    isUsefulJobTitle(found, address),
  );
  return found && applyJobResult(found, address);
}

/** The site has a second, smaller page for each job. It has no title until its scripts have run. */
const SMALL_PAGE = /^\/mpa\/html\/weijd\/weijd-job\/[\w-]+\/?$/;
const SMALL_PAGE_TITLE = '.job-cotent h2 p';

export const jobs: LinkSource = {
  knows: isJobSiteUrl,
  isStale: shouldResolveJobMetadata,
  fetch: resolveJobMetadata,
};
