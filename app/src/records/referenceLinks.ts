/*
 * Reads the kind and id of a card or task out of an address, and gives null for anything else. The
 * address is first resolved against the application's origin, then read by its scheme as an app
 * link or a web permalink. The functions for a single kind filter that result.
 */
import { appOrigin, isAppAddress, type PageAddress } from './tavrin-permalinks';

export type ReferenceTarget = { kind: 'board' | 'task'; sourceId: string };

/** Reads an app link or a web permalink of a card or task; relative addresses count as our own. */
export function parseReferenceUrl(value: unknown, location?: PageAddress): ReferenceTarget | null {
  const url = typeof value === 'string' && value.trim() && resolve(value.trim(), location);
  if (!url) return null;
  if (url.protocol === 'tavrin:') return parseAppLink(url);
  // Other sites may use the same paths, so the host is checked before the path is read.
  return isAppAddress(url, location) ? parsePermalink(url) : null;
}

export function parseBoardReferenceUrl(value: unknown, location?: PageAddress): string | null {
  const target = parseReferenceUrl(value, location);
  return target?.kind === 'board' ? target.sourceId : null;
}

export function parseTaskReferenceUrl(value: unknown, location?: PageAddress): string | null {
  const target = parseReferenceUrl(value, location);
  return target?.kind === 'task' ? target.sourceId : null;
}

export function getBoardIdFromLocation({ pathname }: { pathname: string }): string | null {
  // `/board/a%20b/` gives "a b". A path with a further segment doesn't match, and the missing
  // segment ends up as null.
  return decodeSegment(pathname.match(/^\/board\/([^/]+)\/?$/)?.[1]);
}

function resolve(value: string, location?: PageAddress): URL | null {
  try {
    return new URL(value, appOrigin(location));
  } catch {
    return null;
  }
}

function parseAppLink(url: URL): ReferenceTarget | null {
  // `host` includes a port, which no app link has.
  const { host: kind, username, password, pathname, search, hash } = url;
  if ((kind !== 'board' && kind !== 'task') || username || password) return null;
  if (kind === 'task' && (search || hash)) return null;
  const sourceId = decodeSegment(pathname.match(/^\/([^/]+)\/?$/)?.[1]);
  return sourceId ? { kind, sourceId } : null;
}

function parsePermalink(url: URL): ReferenceTarget | null {
  const boardId = getBoardIdFromLocation(url);
  if (boardId) return { kind: 'board', sourceId: boardId };
  if (!/^\/brain-dump\/?$/.test(url.pathname) || url.username || url.password) return null;
  // `searchParams` has already decoded the value, so `50%25` arrives as "50%". Decoding it again
  // would fail.
  const taskId = url.searchParams.get('task');
  return taskId ? { kind: 'task', sourceId: taskId } : null;
}

function decodeSegment(segment = ''): string | null {
  try {
    // A malformed escape such as a lone `%` throws here and counts as no id.
    return decodeURIComponent(segment) || null;
  } catch {
    return null;
  }
}
