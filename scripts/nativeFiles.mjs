import { execFileSync } from 'node:child_process';
import { cpSync, mkdirSync, readdirSync, rmSync } from 'node:fs';
import { join, parse } from 'node:path';
// @ts-expect-error It comes without types.
import headers from 'node-api-headers';
import { runnerImport } from 'vite';

const SOURCES = 'app/shell/native';

/** A development run compiles them itself, where they have changed. */
export function copyNativeSources(/** @type {string} */ folder) {
  rmSync(folder, { recursive: true, force: true });
  const filter = (/** @type {string} */ path) => !path.endsWith('.ts');
  // What has kept its time is not compiled again.
  cpSync(SOURCES, folder, { recursive: true, preserveTimestamps: true, filter });
  cpSync(headers.include_dir, join(folder, 'include'), { recursive: true });
}

/** Users get one file of each, for both kinds of processors. Only macOS can make them. */
export async function buildNativeFiles(/** @type {string} */ folder) {
  rmSync(folder, { recursive: true, force: true });
  if (process.platform !== 'darwin') return;
  mkdirSync(folder, { recursive: true });
  const { module } = await runnerImport(`./${SOURCES}/native-files.ts`);
  for (const name of readdirSync(SOURCES).filter((name) => /\.(swift|m)$/.test(name))) {
    const output = join(folder, parse(name).name);
    const parts = ['arm64', 'x86_64'].map((processor) => ({
      processor,
      file: `${output}-${processor}`,
    }));
    for (const { processor, file } of parts) {
      const options = ['-target', `${processor}-apple-macos12`, '-I', headers.include_dir];
      await module.compileNative(join(SOURCES, name), file, options);
    }
    const files = parts.map(({ file }) => file);
    execFileSync('xcrun', ['lipo', '-create', ...files, '-output', output]);
    for (const file of files) rmSync(file);
  }
}
