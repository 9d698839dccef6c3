/*
 * Signs up, confirms the address and stores a file through the real client, against a development
 * server with the `standIns` plugin.
 */
import { createClient } from '@supabase/supabase-js';
import { createServer } from 'vite';
import { expect, test, vi } from 'vitest';
import { standIns } from './standIns';

test('the development server includes a backend that prints its e-mails', async () => {
  const print = vi.spyOn(console, 'log').mockReturnValue();
  // Without a mode, Vite uses `development`, in which the backend prints its e-mails.
  const server = await createServer({
    configFile: false,
    plugins: [standIns()],
    logLevel: 'error',
  });
  await server.listen(0);
  const address = server.resolvedUrls?.local[0] ?? '';
  const client = createClient(`${address}outside/backend`, 'stand-in');

  const email = 'mia@x.example';
  await client.auth.signUp({ email, password: 'correct horse' });
  // The code is read from the last printed line, so nothing else may print after `signUp`.
  const token = String(print.mock.lastCall).match(/\d{8}/)?.[0] ?? '';
  const { data } = await client.auth.verifyOtp({ email, token, type: 'signup' });
  const path = `${data.user?.id}/${crypto.randomUUID()}.png`;
  // Bytes 0 and 255 and a line break would reveal a detour through text.
  const image = new Blob([new Uint8Array([0, 255, 13, 10])], { type: 'image/png' });
  const files = client.storage.from('user-uploads-metered');
  await files.upload(path, image);

  // After a failed transfer the blob is empty, and the comparison fails.
  const stored = (await files.download(path)).data ?? new Blob();
  expect([...new Uint8Array(await stored.arrayBuffer())]).toEqual([0, 255, 13, 10]);
  await client.auth.signOut();
  await server.close();
});
