import type { ReleaseNotesEntry } from '../records/releaseNotes';
import entries from './releaseNotes.json' with { type: 'json' };

/** The releases from new to old. Releases of the same day keep the order of the file. */
export const RELEASE_NOTES = (entries as ReleaseNotesEntry[]).toSorted((a, b) =>
  b.date.localeCompare(a.date),
);

export const getReleaseNotes = (count?: number) => RELEASE_NOTES.slice(0, count);
