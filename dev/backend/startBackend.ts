import { createClient } from '@supabase/supabase-js';
import { createBackend } from './createBackend';

/** A backend for tests, with the real client library for each device. */
export async function startBackend() {
  const backend = await createBackend({
    deliver: () => {},
    allowedOrigins: ['https://assistant.example'],
  });

  /** Connects a device. A test can pass its own network, for example one that loses answers. */
  const connect = (network = backend.handler) =>
    createClient('http://backend.example', 'stand-in', {
      auth: { persistSession: false, autoRefreshToken: false },
      global: { fetch: (input, init) => network(new Request(input, init)) },
    });

  return {
    ...backend,
    connect,
    /** Signs in on another device. The first call with an address also creates the account. */
    async signIn(email: string, network = backend.handler) {
      const client = connect(network);
      const account = { email, password: 'correct horse' };
      const { error } = await client.auth.signInWithPassword(account);
      if (error) {
        await client.auth.signUp(account);
        const token = backend.mails.at(-1)?.code ?? '';
        await client.auth.verifyOtp({ email, token, type: 'signup' });
      }
      return client;
    },
  };
}
