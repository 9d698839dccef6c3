/*
 * Lends out stored pictures through signed addresses that expire. Creating an address signs its
 * path and end time with the project's service key, and opening it checks that signature, so
 * nothing about it is stored in between. Both sides must build the same text from path, space and
 * time, or no address opens.
 */
import { askProject, callProcedure, type Project } from './database';
import { toHex } from './receive';
import { refuse } from './refusal';

const ADDRESS_MS = 300_000;

/** Creates an address that opens one picture for a while, even for a program without a key. */
export async function createImageAddress(project: Project, path: string) {
  const expiresAt = Date.now() + ADDRESS_MS;
  const signed = new TextEncoder().encode(`${path} ${expiresAt}`);
  const signature = toHex(await crypto.subtle.sign('HMAC', await importKey(project), signed));
  const query = `expiresAt=${expiresAt}&signature=${signature}`;
  return { url: `${project.url}/functions/v1/tasks-api/v1/images/${path}?${query}`, expiresAt };
}

/** Opens such an address. The download is charged before the file is read. */
export async function openImage(project: Project, path: string, query: URLSearchParams) {
  const expiresAt = query.get('expiresAt');
  const signature = Uint8Array.from(query.get('signature')?.match(/../g) ?? [], readByte);
  const signed = new TextEncoder().encode(`${path} ${expiresAt}`);
  const isOurs = await crypto.subtle.verify('HMAC', await importKey(project), signature, signed);
  // Changing the path or the time breaks the signature. A missing time counts as 0 and so as past.
  if (!isOurs || Number(expiresAt) < Date.now()) refuse(404, 'image_not_found');

  await callProcedure(project, 'pay_task_api_image', { p_path: path });
  const file = await askProject(
    project,
    `/storage/v1/object/authenticated/user-uploads-metered/${path}`,
  );
  return new Response(file.body, {
    headers: {
      'cache-control': 'private, no-store',
      'content-type': file.headers.get('content-type') ?? 'application/octet-stream',
      'x-content-type-options': 'nosniff',
    },
  });
}

const importKey = ({ serviceKey }: Project) =>
  crypto.subtle.importKey(
    'raw',
    new TextEncoder().encode(serviceKey),
    { name: 'HMAC', hash: 'SHA-256' },
    false,
    ['sign', 'verify'],
  );

/**
 * Uint8Array.from also passes an index, which a bare Number.parseInt would take for the radix.
 */
const readByte = (text: string) => Number.parseInt(text, 16);
