import type { TaskId } from '../task/task';

/** The address of a page: its `location`, or any URL. */
export type PageAddress = { origin: string };

export const DEFAULT_PUBLIC_ORIGIN = 'https://tavrin.example';

let publicSite = new URL(DEFAULT_PUBLIC_ORIGIN);

/** Sets the address of the public web application, which only the build's settings know. */
export function setPublicOrigin(origin: string) {
  publicSite = new URL(origin);
}

/**
 * The origin for links to cards and tasks. Pages from files, extension pages and the shell have no web
 * address, so they use the public one.
 */
export function appOrigin(location: PageAddress | undefined = globalThis.location): string {
  return location && /^https?:/.test(location.origin) ? location.origin : publicSite.origin;
}

/**
 * Whether an address belongs to the application. Every address on the user's own device does: records
 * are moved to other devices, and the port may have changed since they were written.
 */
export function isAppAddress(url: URL, location?: PageAddress): boolean {
  return (
    /^https?:$/.test(url.protocol) &&
    (url.origin === appOrigin(location) ||
      bareHost(url) === bareHost(publicSite) ||
      isOwnDevice(url))
  );
}

export const isOwnDevice = ({ hostname }: URL): boolean =>
  ['localhost', '127.0.0.1', '[::1]'].includes(hostname);

export function buildBoardPermalink(id: TaskId, location?: PageAddress): string {
  return `${appOrigin(location)}/board/${encodeId(id)}`;
}

export function buildTaskPermalink(id: TaskId, location?: PageAddress): string {
  return `${appOrigin(location)}/brain-dump?${new URLSearchParams({ task: String(id) })}`;
}

/** Programs outside may have stored half an emoji in an id, which an address can't contain. */
export function encodeId(id: TaskId): string {
  return encodeURIComponent(String(id).replace(/\p{Surrogate}/gu, '\uFFFD'));
}

function bareHost({ hostname }: URL): string {
  return hostname.replace(/^www\./, '');
}
