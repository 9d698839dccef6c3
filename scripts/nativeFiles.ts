import { execFileSync } from 'node:child_process';
import { cpSync, mkdirSync, readdirSync, rmSync } from 'node:fs';
import { join, parse } from 'node:path';
// @ts-expect-error The package has no types.
import headers from 'node-api-headers';
import { compileNative } from '../app/shell/native/native-files';

const SOURCES = 'app/shell/native';

/** Copies the native sources for a development run, which compiles changed ones itself. */
export function copyNativeSources(folder: string) {
  rmSync(folder, { recursive: true, force: true });
  const filter = (path: string) => !path.endsWith('.ts');
  // The kept times show which files have not changed, and need not be compiled.
  cpSync(SOURCES, folder, { recursive: true, preserveTimestamps: true, filter });
  cpSync(headers.include_dir, join(folder, 'include'), { recursive: true });
}

/** Compiles the native files for users, each for both kinds of processors. Only macOS can do this. */
export async function buildNativeFiles(folder: string) {
  rmSync(folder, { recursive: true, force: true });
  if (process.platform !== 'darwin') return;
  mkdirSync(folder, { recursive: true });
  for (const name of readdirSync(SOURCES).filter((name) => /\.(swift|m)$/.test(name))) {
    const output = join(folder, parse(name).name);
    const parts: string[] = [];
    for (const processor of ['arm64', 'x86_64']) {
      const part = `${output}-${processor}`;
      const options = ['-target', `${processor}-apple-macos12`, '-I', headers.include_dir];
      await compileNative(join(SOURCES, name), part, options);
      parts.push(part);
    }
    execFileSync('xcrun', ['lipo', '-create', ...parts, '-output', output]);
    for (const part of parts) rmSync(part);
  }
}
