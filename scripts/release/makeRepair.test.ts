/*
 * Spoils a copy of a new build, or its key, in one way for each row and expects makeRepair to
 * refuse it.
 */
import { cpSync, existsSync, mkdtempSync, rmSync, symlinkSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { createRelease } from '../../dev/updates/createRelease';
import { makeRepair } from './makeRepair';
import { createReleaseKey } from './signing';

// Each message is the part of the error that names the cause; a link is shown with its target.
test.each<[string, string, (app: string, keyFile: string) => void]>([
  ['a file is gone', 'Contents/b', (app) => rmSync(join(app, 'Contents/b'))],
  ['a link is new', 'Contents/c → b', (app) => symlinkSync('b', join(app, 'Contents/c'))],
  [
    'the key is another one',
    'another key',
    (_app, keyFile) => {
      // createReleaseKey doesn't overwrite a file, so the old key has to go first.
      rmSync(keyFile);
      createReleaseKey(keyFile);
    },
  ],
])('if %s, no update is published, as nobody could install it', async (_what, message, spoil) => {
  const folder = mkdtempSync(join(tmpdir(), 'tavrin-release-'));
  const { app, next, keyFile, server } = await createRelease({
    folder,
    files: { 'Contents/a': 'a', 'Contents/b': 'b' },
    changes: {},
  });
  onTestFinished(() => {
    server.close();
    rmSync(folder, { recursive: true });
  });
  const spoilt = join(folder, 'spoilt', 'Tavrin.app');
  cpSync(next, spoilt, { recursive: true });
  spoil(spoilt, keyFile);
  const release = join(folder, 'new release');
  expect(() => makeRepair({ bundle: spoilt, from: [app], folder: release, keyFile })).toThrow(
    message,
  );
  // Not even the folder may exist, so the checks have to come before the first replaceFile.
  expect(existsSync(release)).toBe(false);
});
