import { copyFileSync, mkdirSync, readFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { replaceFile } from '../../app/shell/files/json-files';
import { digest } from '../../app/shell/updates/delta-protocol';
import type { FullRelease } from '../../app/shell/updates/full-updater';
import { RELEASE_NOTES } from '../../app/src/content/releaseNotes';
import { createUserVersionNotes } from '../../app/src/records/releaseNotes';
import application from '../../package.json' with { type: 'json' };
import { signDocument } from './signing';

type InstallerRelease = {
  /** The platform and processor, such as `win32-x64`. */
  kind: string;
  file: string;
  /** The folder to upload to the address that is built into the applications. */
  folder: string;
  keyFile: string;
  version?: string;
};

/** Offers this version to all applications of this kind that can only be updated as a whole. */
export function makeInstallerRelease({
  kind,
  file,
  folder,
  keyFile,
  version = application.version,
}: InstallerRelease) {
  const bytes = readFileSync(file);
  const name = basename(file);
  const release: FullRelease = {
    schema: 1,
    kind,
    version,
    url: encodeURIComponent(name),
    size: bytes.length,
    sha256: digest(bytes),
    notes: createUserVersionNotes(version, RELEASE_NOTES).notes,
  };
  mkdirSync(folder, { recursive: true });
  copyFileSync(file, join(folder, name));
  replaceFile(join(folder, `${kind}.json`), signDocument(release, keyFile));
}
