/*
 * Reads the project's address and key from the environment once at start, and serves requests with
 * the handler built from them.
 */
import { readProjectKey } from '../_shared/readProjectKey.ts';
import { createHandler } from './handler.ts';

declare const Deno: {
  env: { get(name: string): string | undefined };
  serve(handler: (request: Request) => Promise<Response>): void;
};

Deno.serve(
  createHandler({
    url: Deno.env.get('SUPABASE_URL') ?? '',
    apiKey: readProjectKey(Deno.env, 'SUPABASE_PUBLISHABLE_KEYS', 'SUPABASE_ANON_KEY'),
  }),
);
