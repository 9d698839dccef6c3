import type { TaskId } from '../task/task';

/** Where a page runs: its `location`, or any URL. */
export type PageAddress = { origin: string };

export const DEFAULT_PUBLIC_ORIGIN = 'https://tavrin.example';

let publicSite = new URL(DEFAULT_PUBLIC_ORIGIN);

/** Hands in where the public web application lives, which only the build's settings know. */
export function setPublicOrigin(origin: string) {
  publicSite = new URL(origin);
}

/** Pages loaded from files, extension pages and the shell have no web address of their own. */
export function appOrigin(location: PageAddress | undefined = globalThis.location): string {
  return location && /^https?:/.test(location.origin) ? location.origin : publicSite.origin;
}

/**
 * Records outlive the port at which their page ran, and move to other devices: whatever ran on a
 * device itself counts as the application.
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

/** An outside writer may have left half a character in an id, which no address can hold. */
export function encodeId(id: TaskId): string {
  return encodeURIComponent(String(id).replace(/\p{Surrogate}/gu, '\uFFFD'));
}

function bareHost({ hostname }: URL): string {
  return hostname.replace(/^www\./, '');
}
