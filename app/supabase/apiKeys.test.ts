/*
 * Takes one account through the whole life of its key on a backend that is started once for the
 * file. The calls go through the signed-in device, while direct queries look at what the tables
 * hold. Each step builds on the state the last one left, so their order matters.
 */
import { createHash } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startBackend } from '../../dev/backend/startBackend';

let backend: Awaited<ReturnType<typeof startBackend>>;
beforeAll(async () => {
  backend = await startBackend();
});
afterAll(() => backend.close());

test('a key is made, shown again, replaced and revoked, and no table holds it in clear', async () => {
  const device = await backend.signIn('keys@x.example');
  const manage = async (p_action: string, p_hash: string | null = null) =>
    (await device.rpc('manage_task_api_key', { p_action, p_hash })).data;
  const none = { enabled: false, cloudReady: false };
  expect(await manage('status')).toEqual(none);
  // The refused call made nothing, so the status fields in the answer are still those of `none`.
  expect(await manage('rotate')).toEqual({ ...none, error: 'cloud_data_missing' });

  // An empty task list is enough to make the account ready.
  await device.rpc('patch_sync_data', { p_patch: { 'nefo-tasks': [] } });
  const made = await manage('rotate');
  const { token, createdAt } = made;
  expect(made).toMatchObject({ enabled: true, cloudReady: true });
  expect(token).toMatch(/^tavrin_[0-9a-f]{64}$/);
  expect(await manage('reveal')).toEqual(made);
  expect(await manage('status')).toEqual({ enabled: true, cloudReady: true, createdAt });

  const secrets = () =>
    backend.db.query<{ secret: Uint8Array }>('select secret from vault.secrets');
  // The hash covers the whole token, its prefix included.
  const digest = createHash('sha256').update(token).digest('hex');
  const { rows: keys } = await backend.db.query('select digest from tavrin.api_keys');
  expect(keys).toEqual([{ digest }]);
  const [kept] = (await secrets()).rows;
  expect(Buffer.from(kept?.secret ?? []).includes(token)).toBe(false);

  expect((await manage('rotate')).token).not.toBe(token);
  // Still one row: the replaced key leaves no secret behind.
  expect((await secrets()).rows).toHaveLength(1);
  // A client may have made the key itself.
  expect(await manage('rotate', digest)).not.toHaveProperty('token');
  // Only the hash was sent, so the key works but cannot be shown.
  expect(await manage('reveal')).toMatchObject({ enabled: true, error: 'key_not_recoverable' });
  expect(await manage('revoke')).toEqual({ enabled: false, cloudReady: true });
  expect(await manage('reveal')).toEqual({ enabled: false, cloudReady: true });
  expect((await secrets()).rows).toEqual([]);

  // Revoking emptied the table. Without a new key, the last check would hold even if deleting the
  // account removed nothing.
  await manage('rotate');
  await backend.db.query("delete from auth.users where email = 'keys@x.example'");
  expect((await secrets()).rows).toEqual([]);
});
