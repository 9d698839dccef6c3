import type { NoteDraft } from '../../records/notes/desktopNotes';
import { createDatabase } from '../../storage/createDatabase';

/** Notes that did not fit into page storage. The browser gives databases far more room. */
const run = createDatabase({
  name: 'tavrin-note-drafts',
  stores: ['drafts'],
  failure: 'note_draft',
});

/** Each surface (window or dock) keeps its own draft, and is the only one that shows it. */
export const readNoteDraft = (surface: string): Promise<NoteDraft | undefined> =>
  run('drafts', 'readonly', (drafts) => drafts.get(surface));

export const keepNoteDraft = (surface: string, draft: NoteDraft) =>
  run('drafts', 'readwrite', (drafts) => drafts.put(draft, surface));

export const dropNoteDraft = (surface: string) =>
  run('drafts', 'readwrite', (drafts) => drafts.delete(surface));
