/*
 * Walks an application folder recursively and describes files by size and digest and links by
 * their target, so that two builds can be compared.
 */
import { lstatSync, readdirSync, readFileSync, readlinkSync } from 'node:fs';
import { join } from 'node:path';
import { digest, type Entry } from '../../app/shell/updates/delta-protocol';

/** Lists all files and links of an application, without folders. */
export function listBundle(bundle: string, folder = 'Contents'): Entry[] {
  return readdirSync(join(bundle, folder), { withFileTypes: true }).flatMap((found) => {
    // Paths keep forward slashes on each platform, such as Contents/b.
    const path = `${folder}/${found.name}`;
    const file = join(bundle, path);
    if (found.isSymbolicLink()) return { path, link: readlinkSync(file) };
    if (found.isDirectory()) return listBundle(bundle, path);
    return { path, size: lstatSync(file).size, sha256: digest(readFileSync(file)) };
  });
}
