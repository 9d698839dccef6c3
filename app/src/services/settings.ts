import { DEFAULT_PUBLIC_ORIGIN, setPublicOrigin } from '../records/reference/tavrin-permalinks';

const env: Record<string, string | undefined> = import.meta.env;

/** The address of the public web application and its web service. */
const publicOrigin = new URL(address(env.VITE_PUBLIC_ORIGIN) ?? DEFAULT_PUBLIC_ORIGIN).origin;

/**
 * The outside services. Each one is optional, and its feature is off without an address. The sites
 * that cards link to are in `records/media/mediaHosts.ts`.
 */
export const settings = {
  publicOrigin,
  /** The pages for downloading a newer desktop application or browser extension. */
  desktopDownloadUrl: address(env.VITE_DESKTOP_DOWNLOAD_URL) ?? `${publicOrigin}/download`,
  extensionUpdateUrl:
    address(env.VITE_EXTENSION_UPDATE_URL) ?? `${publicOrigin}/download#extension-heading`,
  /** Links of the web site: to a site about ways of living, and to two forms. */
  strategiesUrl: address(env.VITE_STRATEGIES_URL),
  wishlistUrl: address(env.VITE_WISHLIST_URL),
  feedbackUrl: address(env.VITE_FEEDBACK_URL),
  backendUrl: address(env.VITE_BACKEND_URL),
  backendKey: env.VITE_BACKEND_KEY,
  /**
   * Asked with `?url=` for details about links that Tavrin's own web service does not know. Returns
   * JSON: `{ status: "success", data: { title, description, image: { url } } }`.
   */
  pageServiceUrl: address(env.VITE_PAGE_SERVICE_URL),
  /** The same for videos. Returns `{ title, author_name, thumbnail_url }`. */
  videoServiceUrl: address(env.VITE_VIDEO_SERVICE_URL),
  /** Services that fetch what browsers do not let pages read. The encoded address is appended. */
  proxyUrls: (env.VITE_PROXY_URLS ?? '').split(/\s+/).flatMap((proxy) => address(proxy) ?? []),
  /** Receives one event per request as JSON: `{ key, device, user?, event, properties }`. */
  analyticsUrl: address(env.VITE_ANALYTICS_URL),
  analyticsKey: env.VITE_ANALYTICS_KEY,
  /** Returns the caller's country as JSON: `{ "country": "CN" }`. */
  countryUrl: address(env.VITE_COUNTRY_URL),
  supportEmail: env.VITE_SUPPORT_EMAIL,
};

setPublicOrigin(publicOrigin);

/** A path means a stand-in on the page's own server, which pages from files do not have. */
function address(value: string | undefined): string | undefined {
  if (!value?.startsWith('/')) return value || undefined;
  const { origin } = globalThis.location ?? {};
  return origin?.startsWith('http') ? origin + value : undefined;
}
