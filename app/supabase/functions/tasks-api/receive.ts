/*
 * Takes in what a request carries: the key that names its account, and its JSON body. Both are
 * checked here, and a bad one is refused before any tool runs.
 */
import { toSendable } from '../../../src/records/toSendable';
import { type Database, openDatabase, type Project } from './database';
import { refuse } from './refusal';

const MAX_BODY_BYTES = 131_072;

/** Gives access to the account whose key the request carries. */
export async function openAccount({ headers }: Request, project: Project): Promise<Database> {
  const key = /^Bearer (tavrin_[0-9a-f]{64})$/i.exec(headers.get('authorization') ?? '')?.[1];
  // The refusal is thrown before the database is opened, so a malformed key costs no query.
  return openDatabase(project, await digest(key ?? refuse(401, 'invalid_key')));
}

export async function readBody(request: Request): Promise<unknown> {
  const isJson = /^application\/json\b/i.test(request.headers.get('content-type') ?? '');
  if (!isJson) refuse(415, 'json_required');
  // An announced size over the limit is refused unread. Without the header this is 0, and the
  // bytes are counted after reading.
  const isTooLarge = Number(request.headers.get('content-length')) > MAX_BODY_BYTES;
  const bytes = isTooLarge ? null : await request.arrayBuffer();
  if (!bytes || bytes.byteLength > MAX_BODY_BYTES) return refuse(413, 'request_too_large');
  try {
    return JSON.parse(toSendable(new TextDecoder().decode(bytes)));
  } catch {
    return refuse(415, 'json_required');
  }
}

/** The digest of a text, in the form in which the database keeps those of keys. */
export async function digest(text: string): Promise<string> {
  return toHex(await crypto.subtle.digest('SHA-256', new TextEncoder().encode(text)));
}

/**
 * Without the padding, 7 would become `7` instead of `07`, and the text couldn't be split into
 * pairs again.
 */
export const toHex = (bytes: ArrayBuffer) =>
  Array.from(new Uint8Array(bytes), (byte) => byte.toString(16).padStart(2, '0')).join('');
