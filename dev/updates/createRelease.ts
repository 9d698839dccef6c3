import { cpSync, mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import type { DeltaConfig } from '../../app/shell/updates/delta-protocol';
import { makeRepair } from '../../scripts/release/makeRepair';
import { createReleaseKey } from '../../scripts/release/signing';
import { buildDeltaHelper } from './buildDeltaHelper';
import { startReleaseServer } from './releaseServer';

type Files = Record<string, string | Uint8Array>;

/** In an application: what the shell looks for beside its scripts. */
const SHELL = 'Contents/Resources/shell';

type Application = {
  /** Holds the applications. The server offers what lies in its `release`. */
  folder: string;
  /** Of the installed application, by their paths within it. */
  files?: Files;
  pages?: string;
  changes: Files;
};

/** Installs an application and publishes a repair of it. */
export async function createRelease({ folder, files = {}, pages, changes }: Application) {
  const app = join(folder, 'Tavrin.app');
  const next = join(folder, 'next', 'Tavrin.app');
  const release = join(folder, 'release');
  const keyFile = join(folder, 'key.pem');
  mkdirSync(folder, { recursive: true });
  const publicKey = createReleaseKey(keyFile);
  const server = await startReleaseServer(release);
  const version = '1.9.4';
  const config: DeltaConfig = {
    schema: 1,
    version,
    revision: 1,
    publicKey,
    baseURL: server.address,
    catalog: 'stable.json',
  };
  const describe = (revision: number) => ({
    [`${SHELL}/delta-config.json`]: JSON.stringify({ ...config, revision }),
  });

  writeFiles(app, { ...files, ...describe(1) });
  if (pages) cpSync(pages, join(app, 'Contents/Resources/dist'), { recursive: true });
  await buildDeltaHelper(join(app, SHELL, 'repair/delta-helper'), config);
  cpSync(app, next, { recursive: true, verbatimSymlinks: true });
  writeFiles(next, { ...changes, ...describe(2) });
  makeRepair({ bundle: next, from: [app], folder: release, keyFile });
  return { app, next, release, keyFile, server, config };
}

function writeFiles(app: string, files: Files) {
  for (const [path, content] of Object.entries(files)) {
    mkdirSync(dirname(join(app, path)), { recursive: true });
    writeFileSync(join(app, path), content);
  }
}
