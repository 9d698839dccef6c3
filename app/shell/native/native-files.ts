import { execFile } from 'node:child_process';
import { existsSync, mkdirSync, renameSync, statSync } from 'node:fs';
import { dirname, join, parse } from 'node:path';
import { promisify } from 'node:util';
import type { Application, Folders } from '../runtime/desktopRuntime';

/** What has to be known of the application to find its native helpers for macOS. */
export type NativeApp = Pick<Application, 'isPackaged' | 'arch'> &
  Pick<Folders, 'resources' | 'caches'>;

const run = promisify(execFile);

/**
 * Answers the path of a native helper. Users get it compiled; a development run compiles it when
 * its source has changed.
 */
export async function prepareNative(app: NativeApp, sourcePath: string): Promise<string> {
  const file = getNativeFile(app, parse(sourcePath).name);
  if (!app.isPackaged && isOutdated(file, sourcePath)) {
    mkdirSync(dirname(file), { recursive: true });
    // macOS ends a running program whose file changes, so the new file replaces the old one as a
    // whole.
    await compileNative(sourcePath, `${file}.new`);
    renameSync(`${file}.new`, file);
  }
  return file;
}

export const getNativeFile = (app: NativeApp, name: string): string =>
  app.isPackaged
    ? join(app.resources, 'app.asar.unpacked', 'shell', 'native', name)
    : join(app.caches, 'tavrin-native', `${name}-${app.arch}`);

/** Compiles a Swift file to a program, and any other source to a module for Node.js. */
export async function compileNative(source: string, output: string, options: string[] = []) {
  const infoPath = getInfoPath(source);
  // When macOS asks the user for access, it shows texts that have to be part of the program itself.
  const section = ['-sectcreate', '__TEXT', '__info_plist', infoPath];
  const linked = existsSync(infoPath) ? section.flatMap((word) => ['-Xlinker', word]) : [];
  const headers = join(dirname(source), 'include');
  const given = source.endsWith('.swift')
    ? ['swiftc', source, '-o', output, '-swift-version', '5', ...linked]
    : ['clang', source, '-o', output, ...MODULE, '-I', headers];
  await run('xcrun', [...given, '-O', ...options]);
}

/** The module calls functions of Node.js, which are found only when it is loaded. */
const MODULE = ['-bundle', '-undefined', 'dynamic_lookup', '-framework', 'AppKit'];

function isOutdated(file: string, sourcePath: string): boolean {
  if (!existsSync(file)) return true;
  const sources = [sourcePath, getInfoPath(sourcePath)].filter(existsSync);
  return sources.some((path) => statSync(path).mtimeMs > statSync(file).mtimeMs);
}

const getInfoPath = (sourcePath: string) => sourcePath.replace(/\.\w+$/, '.plist');
