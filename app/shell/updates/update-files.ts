import { readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import type { Folders } from '../runtime/desktopRuntime';
import type { DeltaConfig } from './delta-protocol';

export type UpdateFolders = Pick<Folders, 'data' | 'application'>;

/** Where a build finds what it needs for updates, and where it keeps them. */
export function getUpdateFiles({ data, application }: UpdateFolders) {
  const scripts = join(application, 'shell');
  return {
    config: join(scripts, 'delta-config.json'),
    helperSource: join(scripts, 'repair', 'delta-helper'),
    cache: join(dirname(data), 'Tavrin Desktop Updates'),
    /** On macOS, the folder of the whole application. */
    appPath: application.replace(/\/Contents\/Resources(?:\/.*)?$/, ''),
  };
}

/** Throws for a build that was made without a place for its updates. */
export const readDeltaConfig = (file: string): DeltaConfig =>
  JSON.parse(readFileSync(file, 'utf8'));
