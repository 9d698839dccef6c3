import { existsSync, readFileSync, rmSync } from 'node:fs';
import type { SecretStorage } from '../runtime/desktopRuntime';
import { getTemporaryPath, replaceFile } from './json-files';

/** Keeps one record in a file that only this user's own account on this machine can read. */
export function createSecureJsonStore(file: string, secretStorage: SecretStorage) {
  return {
    load(): unknown {
      if (!existsSync(file)) return {};
      requireEncryption();
      return JSON.parse(secretStorage.decrypt(readFileSync(file)));
    },
    save(state: unknown) {
      requireEncryption();
      replaceFile(file, secretStorage.encrypt(JSON.stringify(state)), { ownerOnly: true });
    },
    clear() {
      rmSync(file, { force: true });
      rmSync(getTemporaryPath(file), { force: true });
    },
  };

  function requireEncryption() {
    // The backend `basic_text` keeps secrets as plain text.
    const isPlain = secretStorage.getBackend?.() === 'basic_text';
    if (isPlain || !secretStorage.isAvailable()) throw new Error('secure_storage_unavailable');
  }
}
