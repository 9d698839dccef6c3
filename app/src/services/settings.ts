import { DEFAULT_PUBLIC_ORIGIN, setPublicOrigin } from '../records/reference/tavrin-permalinks';

const env: Record<string, string | undefined> = import.meta.env;

/** Where the public web application and its web service live. */
const publicOrigin = new URL(address(env.VITE_PUBLIC_ORIGIN) ?? DEFAULT_PUBLIC_ORIGIN).origin;

/**
 * Outside services. Each is optional, and what has no address stays off. The sites that cards lead to stand in
 * `records/media/mediaHosts.ts`.
 */
export const settings = {
  publicOrigin,
  /** The pages that lead to a newer desktop application and a newer browser extension. */
  desktopDownloadUrl: address(env.VITE_DESKTOP_DOWNLOAD_URL) ?? `${publicOrigin}/download`,
  extensionUpdateUrl:
    address(env.VITE_EXTENSION_UPDATE_URL) ?? `${publicOrigin}/download#extension-heading`,
  /** Where the web site leads outside: to a site about ways of living, and to two forms. */
  strategiesUrl: address(env.VITE_STRATEGIES_URL),
  wishlistUrl: address(env.VITE_WISHLIST_URL),
  feedbackUrl: address(env.VITE_FEEDBACK_URL),
  backendUrl: address(env.VITE_BACKEND_URL),
  backendKey: env.VITE_BACKEND_KEY,
  /**
   * Asked with `?url=` about links of which Tavrin's own web service knows nothing. Answers as JSON:
   * `{ status: "success", data: { title, description, image: { url } } }`.
   */
  pageServiceUrl: address(env.VITE_PAGE_SERVICE_URL),
  /** The same for videos: `{ title, author_name, thumbnail_url }`. */
  videoServiceUrl: address(env.VITE_VIDEO_SERVICE_URL),
  /** Fetch what a page itself may not read. The encoded address is appended. */
  proxyUrls: (env.VITE_PROXY_URLS ?? '').split(/\s+/).flatMap((proxy) => address(proxy) ?? []),
  /** Takes one event a request, as JSON: `{ key, device, user?, event, properties }`. */
  analyticsUrl: address(env.VITE_ANALYTICS_URL),
  analyticsKey: env.VITE_ANALYTICS_KEY,
  /** Answers the two-letter country code of the caller as JSON: `{ "country": "CN" }`. */
  countryUrl: address(env.VITE_COUNTRY_URL),
  supportEmail: env.VITE_SUPPORT_EMAIL,
};

setPublicOrigin(publicOrigin);

/** A path stands for a stand-in on the page's own origin, which a page loaded from a file lacks. */
function address(value: string | undefined): string | undefined {
  if (!value?.startsWith('/')) return value || undefined;
  const { origin } = globalThis.location ?? {};
  return origin?.startsWith('http') ? origin + value : undefined;
}
