/*
 * Bundles the helper's source and its imports into one CommonJS script that Node runs directly.
 * The version, bundle ID and public key replace `RELEASE` as literals, so the program needs no
 * settings beside it.
 */
import { mkdtempSync } from 'node:fs';
import { chmod, copyFile, mkdir, rm } from 'node:fs/promises';
import { builtinModules } from 'node:module';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { build } from 'vite';
import { appId } from '../../scripts/pack.json';

/** Builds the fake update helper as a program that trusts only this key. */
export async function buildDeltaHelper(
  file: string,
  { version, publicKey }: { version: string; publicKey: string },
) {
  // Vite empties its output folder first, so it gets one of its own. Only the finished program is
  // copied to `file`.
  const folder = mkdtempSync(join(tmpdir(), 'tavrin-helper-'));
  await build({
    configFile: false,
    logLevel: 'warn',
    define: { RELEASE: JSON.stringify({ version, bundleID: appId, publicKey }) },
    build: {
      outDir: folder,
      emptyOutDir: true,
      minify: false,
      target: 'node20',
      lib: { entry: 'dev/updates/deltaHelper.ts', formats: ['cjs'], fileName: () => 'helper' },
      rolldownOptions: {
        external: [/^node:/, ...builtinModules],
        output: { banner: '#!/usr/bin/env node' },
      },
    },
  });
  await mkdir(dirname(file), { recursive: true });
  await copyFile(join(folder, 'helper'), file);
  // The `#!` line starts the program only if the file is executable.
  await chmod(file, 0o755);
  await rm(folder, { recursive: true });
}
