import type { BoardItemId } from '../card/boardItem';
import type { TaskId } from '../task/task';
import {
  appOrigin,
  encodeId,
  isAppAddress,
  isOwnDevice,
  type PageAddress,
} from './tavrin-permalinks';

export type ReferenceTarget = { kind: 'board' | 'task'; sourceId: string };

export function getBoardItemAppUrl(id: BoardItemId): string {
  return `tavrin://board/${encodeSegment(id)}`;
}

export function getTaskAppUrl(id: TaskId): string {
  return `tavrin://task/${encodeSegment(id)}`;
}

/**
 * Reads an application link (`tavrin://…`) or a web address of a card or task. Relative addresses count
 * as Tavrin's own.
 */
export function parseReferenceUrl(value: unknown, location?: PageAddress): ReferenceTarget | null {
  // Most links lead to other sites. This check is much faster than parsing them.
  if (typeof value !== 'string' || !/board|task/.test(value)) return null;
  const address = value.trim();
  return /^tavrin:/i.test(address) ? parseAppLink(address) : parsePermalink(address, location);
}

export function parseBoardReferenceUrl(value: unknown, location?: PageAddress): string | null {
  const target = parseReferenceUrl(value, location);
  return target?.kind === 'board' ? target.sourceId : null;
}

export function parseTaskReferenceUrl(value: unknown, location?: PageAddress): string | null {
  const target = parseReferenceUrl(value, location);
  return target?.kind === 'task' ? target.sourceId : null;
}

/**
 * Whether an address leads to this device, but not to the running application. It may be an old address
 * of the application, or belong to another program.
 */
export function isOtherLocalAddress(address: string, location?: PageAddress): boolean {
  const url = resolve(address, location);
  return url !== null && isOwnDevice(url) && url.origin !== appOrigin(location);
}

export function getBoardIdFromLocation({ pathname }: { pathname: string }): string | null {
  return decodeSegment(pathname.match(/^\/board\/([^/]+)\/?$/)?.[1]);
}

/** Parsed without `URL`, since older browsers don't split addresses with unknown schemes. */
function parseAppLink(address: string): ReferenceTarget | null {
  const [, kind, segment, rest] = address.match(/^\w+:\/\/(\w+)\/([^/?#]+)\/?([?#].*)?$/) ?? [];
  if (kind !== 'board' && (kind !== 'task' || rest)) return null;
  const sourceId = decodeSegment(segment);
  return sourceId ? { kind, sourceId } : null;
}

function parsePermalink(address: string, location?: PageAddress): ReferenceTarget | null {
  const url = resolve(address, location);
  if (!url || !isAppAddress(url, location)) return null;
  const boardId = getBoardIdFromLocation(url);
  if (boardId) return { kind: 'board', sourceId: boardId };
  if (!/^\/brain-dump\/?$/.test(url.pathname) || url.username || url.password) return null;
  const taskId = url.searchParams.get('task');
  return taskId ? { kind: 'task', sourceId: taskId } : null;
}

function resolve(address: string, location?: PageAddress): URL | null {
  try {
    return new URL(address, appOrigin(location));
  } catch {
    return null;
  }
}

/** Also encodes brackets, which would end the Markdown link around the address. */
function encodeSegment(id: TaskId): string {
  return encodeId(id).replace(
    /[!'()*]/g,
    (character) => `%${character.charCodeAt(0).toString(16).toUpperCase()}`,
  );
}

function decodeSegment(segment = ''): string | null {
  try {
    return decodeURIComponent(segment) || null;
  } catch {
    return null;
  }
}
