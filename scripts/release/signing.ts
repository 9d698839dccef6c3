import { createPrivateKey, createPublicKey, generateKeyPairSync, sign } from 'node:crypto';
import { readFileSync, writeFileSync } from 'node:fs';
import { MAX_ENVELOPE_SIZE } from '../../app/shell/updates/delta-protocol';

/** Writes a new key that only the owner can read. Returns its public half, for use in builds. */
export function createReleaseKey(file: string): string {
  const { privateKey } = generateKeyPairSync('ed25519');
  const text = privateKey.export({ type: 'pkcs8', format: 'pem' });
  // Installed applications trust only one key, so `wx` prevents replacing an existing one.
  writeFileSync(file, text, { mode: 0o600, flag: 'wx' });
  return readPublicKey(file);
}

export function readPublicKey(keyFile: string): string {
  const key = createPublicKey(readFileSync(keyFile)).export({ type: 'spki', format: 'der' });
  return key.subarray(-32).toString('base64');
}

export function signDocument(document: unknown, keyFile: string): Buffer {
  const payload = Buffer.from(JSON.stringify(document));
  const signature = sign(null, payload, createPrivateKey(readFileSync(keyFile)));
  const envelope = Buffer.from(
    JSON.stringify({
      payload: payload.toString('base64'),
      signature: signature.toString('base64'),
    }),
  );
  if (envelope.length > MAX_ENVELOPE_SIZE) {
    throw new Error('There are too many changes for an update. Publish a new version instead.');
  }
  return envelope;
}
