import { execFileSync } from 'node:child_process';
import { cpSync, mkdirSync, readdirSync, rmSync } from 'node:fs';
import { join, parse } from 'node:path';
// @ts-expect-error It comes without types.
import headers from 'node-api-headers';
import { compileNative } from '../app/shell/native/native-files';

const SOURCES = 'app/shell/native';

/** A development run compiles them itself, where they have changed. */
export function copyNativeSources(folder: string) {
  rmSync(folder, { recursive: true, force: true });
  const filter = (path: string) => !path.endsWith('.ts');
  // What has kept its time is not compiled again.
  cpSync(SOURCES, folder, { recursive: true, preserveTimestamps: true, filter });
  cpSync(headers.include_dir, join(folder, 'include'), { recursive: true });
}

/** Users get one file of each, for both kinds of processors. Only macOS can make them. */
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
