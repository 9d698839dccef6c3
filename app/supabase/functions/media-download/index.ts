import { createHandler } from './handler.ts';

declare const Deno: {
  env: { get(name: string): string | undefined };
  serve(handler: (request: Request) => Promise<Response>): void;
};

const read = (name: string) => Deno.env.get(name) ?? '';

Deno.serve(createHandler({ url: read('SUPABASE_URL'), apiKey: read('SUPABASE_ANON_KEY') }));
