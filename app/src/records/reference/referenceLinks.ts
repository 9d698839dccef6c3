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

/** Reads an app link or a web permalink of a card or task; relative addresses count as our own. */
export function parseReferenceUrl(value: unknown, location?: PageAddress): ReferenceTarget | null {
  // Most links lead elsewhere, and to take each of them apart would cost the most time.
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
 * Whether an address leads to this device, but not to where the application runs now. It did there once,
 * or another program does.
 */
export function isOtherLocalAddress(address: string, location?: PageAddress): boolean {
  const url = resolve(address, location);
  return url !== null && isOwnDevice(url) && url.origin !== appOrigin(location);
}

export function getBoardIdFromLocation({ pathname }: { pathname: string }): string | null {
  return decodeSegment(pathname.match(/^\/board\/([^/]+)\/?$/)?.[1]);
}

/** By hand, since older browsers do not take apart addresses of a scheme that they do not know. */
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

/** Encodes brackets too, which would end the Markdown link around the address. */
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
