/*
 * Starts the server with the handler for this project, whose address, key and allowed origins come
 * from the environment. An unset address or origin list is read as empty text.
 */
import { readProjectKey } from '../_shared/readProjectKey.ts';
import { createHandler } from './handler.ts';

declare const Deno: {
  env: { get(name: string): string | undefined };
  serve(handler: (request: Request) => Promise<Response>): void;
};

const read = (name: string) => Deno.env.get(name) ?? '';

Deno.serve(
  createHandler({
    url: read('SUPABASE_URL'),
    serviceKey: readProjectKey(Deno.env, 'SUPABASE_SECRET_KEYS', 'SUPABASE_SERVICE_ROLE_KEY'),
    allowedOrigins: read('MCP_ALLOWED_ORIGINS')
      .split(',')
      .map((origin) => origin.trim()),
  }),
);
