import { execFile } from 'node:child_process';
import { existsSync, mkdirSync, renameSync, statSync } from 'node:fs';
import { dirname, join, parse } from 'node:path';
import { promisify } from 'node:util';
import type { Application, Folders } from '../runtime/desktopRuntime';

/** What the application's own helpers for macOS need to know of it. */
export type NativeApp = Pick<Application, 'isPackaged' | 'arch'> &
  Pick<Folders, 'resources' | 'caches'>;

const run = promisify(execFile);

/** Where a helper lies. Users get it compiled, and a development run compiles it when it has changed. */
export async function prepareNative(app: NativeApp, sourcePath: string): Promise<string> {
  const file = getNativeFile(app, parse(sourcePath).name);
  if (!app.isPackaged && isOutdated(file, sourcePath)) {
    mkdirSync(dirname(file), { recursive: true });
    // macOS ends a program whose file has changed, so the new one takes its place whole.
    await compileNative(sourcePath, `${file}.new`);
    renameSync(`${file}.new`, file);
  }
  return file;
}

export const getNativeFile = (app: NativeApp, name: string): string =>
  app.isPackaged
    ? join(app.resources, 'app.asar.unpacked', 'shell', 'native', name)
    : join(app.caches, 'tavrin-native', `${name}-${app.arch}`);

/** A program of a Swift file, or a module of another one. */
export async function compileNative(source: string, output: string, options: string[] = []) {
  const infoPath = getInfoPath(source);
  // macOS asks the user for access with the words that stand in the program itself.
  const section = ['-sectcreate', '__TEXT', '__info_plist', infoPath];
  const linked = existsSync(infoPath) ? section.flatMap((word) => ['-Xlinker', word]) : [];
  const headers = join(dirname(source), 'include');
  const given = source.endsWith('.swift')
    ? ['swiftc', source, '-o', output, '-swift-version', '5', ...linked]
    : ['clang', source, '-o', output, ...MODULE, '-I', headers];
  await run('xcrun', [...given, '-O', ...options]);
}

/** What it calls of Node.js is there once it is loaded. */
const MODULE = ['-bundle', '-undefined', 'dynamic_lookup', '-framework', 'AppKit'];

function isOutdated(file: string, sourcePath: string): boolean {
  if (!existsSync(file)) return true;
  const sources = [sourcePath, getInfoPath(sourcePath)].filter(existsSync);
  return sources.some((path) => statSync(path).mtimeMs > statSync(file).mtimeMs);
}

const getInfoPath = (sourcePath: string) => sourcePath.replace(/\.\w+$/, '.plist');
