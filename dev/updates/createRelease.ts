import { cpSync, mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import type { DeltaConfig } from '../../app/shell/updates/delta-protocol';
import { makeRepair } from '../../scripts/release/makeRepair';
import { createReleaseKey } from '../../scripts/release/signing';
import { buildDeltaHelper } from './buildDeltaHelper';
import { startReleaseServer } from './releaseServer';

type Files = Record<string, string | Uint8Array>;

/** Where an installed application has the files of its shell. */
const SHELL = 'Contents/Resources/shell';

type Application = {
  /** The folder for the applications. The server offers the files in its subfolder `release`. */
  folder: string;
  /** The files of the installed application, by their paths in it. */
  files?: Files;
  pages?: string;
  changes: Files;
};

/** Installs an application, and publishes an update for it. */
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
