import { spawnSync } from 'node:child_process';
import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

const HELPER_SOURCE = 'app/shell/repair/MacRepair';

/**
 * Writes the address and the public key for updates into a build. Without both settings, the build
 * has no updates.
 */
export function writeUpdateFiles(/** @type {string} */ folder, /** @type {string} */ version) {
  const { TAVRIN_UPDATES, TAVRIN_UPDATES_KEY: publicKey, TAVRIN_REVISION = '1' } = process.env;
  if (!TAVRIN_UPDATES || !publicKey) return;
  const baseURL = TAVRIN_UPDATES.replace(/\/*$/, '/');
  if (!baseURL.startsWith('https://')) throw new Error('TAVRIN_UPDATES must begin with https://');
  const revision = Number(TAVRIN_REVISION);
  const config = { schema: 1, version, revision, publicKey, baseURL, catalog: 'stable.json' };
  writeFileSync(join(folder, 'delta-config.json'), JSON.stringify(config, null, 2));
  if (process.platform === 'darwin') buildHelper(join(folder, 'repair'), version, publicKey);
}

/** Compiles the program that installs updates. This needs macOS. */
function buildHelper(
  /** @type {string} */ folder,
  /** @type {string} */ version,
  /** @type {string} */ publicKey,
) {
  const { appId } = JSON.parse(readFileSync('scripts/pack.json', 'utf8'));
  const constants = { version, bundleID: appId, publicKey, packageHash: '' };
  const lines = Object.entries(constants).map(
    ([name, value]) => `  static let ${name} = ${JSON.stringify(value)}`,
  );
  mkdirSync(folder, { recursive: true });
  const release = join('.cache', 'Release.swift');
  writeFileSync(release, `enum Release {\n${lines.join('\n')}\n}\n`);
  const sources = readdirSync(HELPER_SOURCE).map((name) => join(HELPER_SOURCE, name));
  const options = ['-swift-version', '5', '-target', 'arm64-apple-macos12', '-O'];
  const output = ['-o', join(folder, 'delta-helper')];
  const given = ['swiftc', ...options, ...output, release, ...sources];
  const { status } = spawnSync('xcrun', given, { stdio: 'inherit' });
  if (status !== 0) throw new Error('The helper for updates could not be built.');
}
