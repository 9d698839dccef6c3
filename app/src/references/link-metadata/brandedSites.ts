/*
 * Turns short descriptions of three sites into link sources that tell a real page title from a
 * brand name, a login page or a bare address. A fetch asks the page itself where the desktop
 * bridge exists, then the site's services in order, and stops at the first acceptable title or at
 * a page reported as gone. The same title check decides whether a cached record is still good.
 * Without an acceptable title the record bears the brand, with the link as its description.
 */
import { getDesktopBridge } from '../../bridge/pageHost';
import type { LinkFailure, LinkMetadata } from '../../records/card/linkMetadata';
import { isOnDomain, NOTE_DOMAINS, parseUrl, parseWebUrl } from '../../records/media/mediaHosts';
import { getWebUrl } from '../../services/getWebUrl';
import { isRecord } from '../../utils/isRecord';
import { getCommonFailureReason } from './failureReason';
import { getTextWithTimeout } from './getJsonWithTimeout';
import {
  type Ask,
  askOwnService,
  askPageService,
  askPath,
  askRenderedPage,
  attempt,
  type Found,
  toLine,
} from './linkAttempts';
import type { LinkSource } from './linkSource';
import { LINK_METADATA_RETRY_MS } from './mergeMetadata';
import { getFaviconUrl } from './outsideServices';
import { fetchPage, readPage } from './readPage';

/** A site whose pages bear its name in every title, or ask strangers to prove who they are. */
type BrandedSite = {
  /**
   * The first domain also goes into the record and serves for the fallback icon.
   */
  domains: readonly string[];
  brand: string;
  /** The site's names as they end a title. */
  names: string;
  /** Titles of pages that stand in the way of the one that was asked for. */
  obstacles: RegExp;
  /**
   * Wins over any picture that was found on the page.
   */
  icon?: string;
  /** Records of older rules are asked for again at once. */
  version?: Pick<LinkMetadata, 'bossResolverVersion' | 'xiachufangResolverVersion'>;
  /** The page that tells the most; null for those that tell nothing. */
  toPage: (address: string) => string | null;
  read: (html: string, address: string) => Found;
  /** Asked one after the other where the page itself did not help. */
  services: readonly Ask[];
};

const jobs: BrandedSite = {
  domains: ['zhipin.com'],
  brand: 'BOSS直聘',
  names: 'BOSS\\s*直聘|zhipin(?:\\.com)?',
  obstacles: /请稍候|验证|访问受限|访问异常|安全检查|登录|access denied|captcha|not found|403|404/i,
  icon: 'https://www.zhipin.com/favicon.ico',
  version: { bossResolverVersion: 2 },
  toPage: toJobPage,
  read(html, address) {
    const page = readPage(html, address);
    const heading = page.text(SMALL_PAGE_TITLE) || page.meta('og:title', 'twitter:title');
    return {
      title:
        readText(page.thing('JobPosting')?.title) ?? (heading || page.text('h1') || page.title),
      description: page.meta('og:description', 'description'),
    };
  },
  services: [
    (address, request) => askOwnService(toJobPage(address), request),
    (address, request) => {
      const page = toJobPage(address);
      // The selector is passed only for small pages. `toJobPage` leaves their addresses alone
      // except for the fragment, so the pattern can still be tested on its result.
      return askRenderedPage(page, request, SMALL_PAGE.test(page) ? SMALL_PAGE_TITLE : undefined);
    },
  ],
};

/** Made for the messaging application, it shows its title only once its scripts have run. */
const SMALL_PAGE = /\/mpa\/html\/weijd\/weijd-job\/[\w-]+\/?(?:[?#]|$)/;
const SMALL_PAGE_TITLE = '.job-cotent h2 p';

/**
 * Brings the forms of a job address to one: `/job_detail/a1?x=2` and `/job_detail/a1/` both become
 * `/job_detail/a1.html` on the main host. Any other address only loses its fragment, so unlike
 * `toRecipePage` this never gives null.
 */
function toJobPage(address: string): string {
  const id = parseUrl(address)?.pathname.match(/^\/job_detail\/([\w-]+)(?:\.html)?\/?$/)?.[1];
  return id ? `https://www.zhipin.com/job_detail/${id}.html` : address.replace(/#.*/, '');
}

const recipes: BrandedSite = {
  domains: ['xiachufang.com'],
  brand: '下厨房',
  names: '下厨房|xiachufang(?:\\.com)?',
  obstacles:
    /滑动.*验证|请.*验证|安全验证|人机验证|验证码|访问受限|captcha|access denied|^(?:\d+|页面不存在|菜谱不存在|内容不存在|菜谱已删除|not found|登录|40[34].*)$/i,
  version: { xiachufangResolverVersion: 3 },
  toPage: toRecipePage,
  read: readRecipe,
  services: [
    async (address, { forceRefresh, ...request }) => {
      const page = toRecipePage(address);
      if (!page) return { found: null };
      const refresh = forceRefresh ? `?refresh=${Date.now()}` : '';
      // The page's path ends with a slash, which is replaced by the query or by nothing:
      // `/recipe/12/` becomes `/recipe/12?refresh=…` or `/recipe/12`.
      const from = getWebUrl(
        `/api/xiachufang-proxy${new URL(page).pathname}`.replace(/\/$/, refresh),
      );
      const options = { ...request, timeoutMs: 15_000, cache: 'no-store' } as const;
      return attempt(async () => readRecipe(await getTextWithTimeout(from, options), page), true);
    },
    askOwnService,
    askPageService,
  ],
};

/**
 * Accepts nothing but a numbered recipe: `/recipe/12?x=1` leads to `/recipe/12/` on the mobile
 * host, while a list or a profile gives null and is not requested by the callers here.
 */
function toRecipePage(address: string): string | null {
  const path = parseUrl(address)?.pathname.match(/^(\/recipe\/\d+)\/?$/)?.[1];
  return path ? `https://m.xiachufang.com${path}/` : null;
}

function readRecipe(html: string, address: string): Found {
  const page = readPage(html, address);
  const recipe = page.thing('Recipe');
  // The image may be missing, a single value or a list, and `flat` reduces all three to the first
  // entry or undefined. That entry is either an address or a record with a `url`.
  const [image] = [recipe?.image].flat();
  return {
    title: readText(recipe?.name) ?? page.meta('og:title') ?? page.text('h1'),
    description: readText(recipe?.description) ?? page.meta('og:description', 'description'),
    icon: page.picture(isRecord(image) ? image.url : (image ?? undefined)),
  };
}

const notes: BrandedSite = {
  domains: NOTE_DOMAINS,
  brand: '小红书',
  names: '小红书|xiaohongshu(?:\\.com)?|rednote(?:\\.com)?|xhslink\\.(?:com|cn)',
  obstacles: /^(?:登录|安全验证|访问受限|页面不存在|内容不存在|笔记不存在)(?:\s*[-–—|].*)?$/,
  toPage: (address) => address,
  read(html, address) {
    const page = readPage(html, address);
    return {
      title: page.meta('og:title') ?? page.title,
      description: page.meta('og:description', 'description'),
      icon: page.picture(),
    };
  },
  services: [(address, request) => askPath('xiaohongshu-metadata', address, request, 8000)],
};

const SITES = [jobs, recipes, notes];
/**
 * This runs while the module loads, before `cleanTitle` and `askPageItself` below have their
 * values. `createSource` may therefore use them only inside the methods that it returns.
 */
export const brandedSites: readonly LinkSource[] = SITES.map(createSource);

/** What a card is called that knows nothing of its page but the site. */
export const getBrand = (url: URL) =>
  SITES.find(({ domains }) => isOnDomain(url, ...domains))?.brand;

function createSource(site: BrandedSite): LinkSource {
  const { domains, brand, version, icon } = site;
  const isNamed = (address: string, found: Found | null) => isTitle(site, address, found?.title);
  return {
    knows: (url) => isOnDomain(url, ...domains) && parseWebUrl(url) !== null,
    isStale(metadata, address) {
      // A record stores the version numbers it was made with, so raising a number in the site's
      // description makes its older records stale. Sites without a version skip this check.
      const isOld = Object.entries(version ?? {}).some(
        ([field, number]) => metadata[field as keyof LinkMetadata] !== number,
      );
      if (isOld || isNamed(address, metadata)) return isOld;
      // Records without a proper title are asked for again once the waiting time is over. The
      // comparison is negated so that a missing time, which becomes NaN, counts as stale too.
      return !(Date.now() - Number(metadata.lastFetchAttemptAt) < LINK_METADATA_RETRY_MS);
    },
    async fetch(address, request) {
      const reasons: (LinkFailure | undefined)[] = [];
      let found: Found | null = null;
      // The desktop bridge is looked up at each fetch. The services run one by one, so a later one
      // costs nothing if an earlier one helped.
      for (const ask of [...askPageItself(site), ...site.services]) {
        const answer = await ask(address, request);
        if (request.signal?.aborted) return null;
        reasons.push(answer.reason);
        // An answer whose title is only the brand or an obstacle is dropped entirely, together
        // with its description and icon.
        if (isNamed(address, answer.found)) found = answer.found;
        if (found || answer.reason === 'not_found') break;
      }
      // The loop ends at `not_found`, so that reason can only be the last one. It outweighs the
      // others, which otherwise have to agree to be reported.
      const isGone = reasons.at(-1) === 'not_found';
      const failureReason = isGone ? 'not_found' : getCommonFailureReason(reasons);
      // A failed fetch still gives a complete record. Its version and time are what `isStale`
      // reads later to hold back the next attempt.
      return {
        title: found ? cleanTitle(site, found.title) : brand,
        description: found?.description || address,
        icon: icon ?? found?.icon ?? getFaviconUrl(domains[0] ?? '') ?? '',
        domain: domains[0],
        isFetched: found !== null,
        ...version,
        ...(!found && failureReason && { failureReason }),
        lastFetchAttemptAt: Date.now(),
      };
    },
  };
}

/**
 * Removes one site name from the end, and only behind a separator: "Cook - zhipin.com" becomes
 * "Cook", but a title that is nothing but the name stays and is left for `isTitle` to refuse.
 */
const cleanTitle = ({ names }: BrandedSite, title = '') =>
  title.trim().replace(new RegExp(`\\s*[-_|｜–—]\\s*(?:${names})\\s*$`, 'i'), '');

/**
 * Takes an unknown value because it also judges the titles of cached records.
 */
function isTitle(site: BrandedSite, address: string, written: unknown): boolean {
  const title = typeof written === 'string' ? cleanTitle(site, written) : '';
  const isBrand = new RegExp(`^(?:(?:www\\.|m\\.)?(?:${site.names}))(?:\\s*[-_|｜–—].*)?$`, 'i');
  if (!title || isBrand.test(title) || site.obstacles.test(title)) return false;
  const { hostname = '', pathname = '' } = parseUrl(address) ?? {};
  const id = pathname
    .split('/')
    .filter(Boolean)
    .at(-1)
    ?.replace(/\.html$/, '');
  // Some answers repeat the address as the title. For `/job_detail/a1.html` the titles "a1", the
  // host name and the whole address are refused.
  return ![address, hostname, id].includes(title);
}

/** Only the desktop application may read pages of other sites. */
const askPageItself = ({ toPage, read }: BrandedSite): Ask[] =>
  getDesktopBridge()
    ? [
        async (address) => {
          // A null page skips the request and counts as an answer without a find, so the services
          // are asked next.
          const page = toPage(address);
          const html = page && (await fetchPage(page));
          return { found: html ? read(html, page) : null };
        },
      ]
    : [];

/**
 * Empty text becomes undefined as well, so that `??` in the readers moves on to the next place.
 */
const readText = (value: unknown) => (typeof value === 'string' && toLine(value)) || undefined;
