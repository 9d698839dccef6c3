import type { ReleaseNotesEntry } from '../records/releaseNotes';
import entries from './releaseNotes.json' with { type: 'json' };

/** The newest first; releases of one day stay as they are written. */
export const RELEASE_NOTES = (entries as ReleaseNotesEntry[]).toSorted((a, b) =>
  b.date.localeCompare(a.date),
);

export const getReleaseNotes = (count?: number) => RELEASE_NOTES.slice(0, count);
