/*
 * Writes the release record as JSON text once, when the plugin is created. The build's asset and
 * the dev server's answers therefore hold the same text, and `buildTime` tells when the plugin was
 * made, not when a request came.
 */
import type { Plugin } from 'vite';
import { RELEASE_NOTES } from '../../app/src/content/releaseNotes.ts';
import { createUserVersionNotes } from '../../app/src/records/releaseNotes.ts';
import application from '../../package.json' with { type: 'json' };

const FILE_NAME = 'version.json';

/** Publishes the newest version and its notes, for open pages and installed applications. */
export function versionRecord(): Plugin {
  const { version } = application;
  // Order matters: a field of the notes would replace an equally named one above it, but not
  // `syncRevision`.
  const record = {
    version,
    buildTime: new Date().toISOString(),
    ...createUserVersionNotes(version, RELEASE_NOTES),
    syncRevision: 4,
  };
  const source = JSON.stringify(record, null, 2);
  return {
    name: 'tavrin-version-record',
    generateBundle() {
      this.emitFile({ type: 'asset', fileName: FILE_NAME, source });
    },
    configureServer({ middlewares }) {
      middlewares.use(`/${FILE_NAME}`, (_request, response) => {
        response.setHeader('content-type', 'application/json').end(source);
      });
    },
  };
}
