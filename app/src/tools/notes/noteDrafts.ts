import type { NoteDraft } from '../../records/notes/desktopNotes';
import { createDatabase } from '../../storage/createDatabase';

/** What page storage had no room for. The browser gives its databases far more. */
const run = createDatabase({
  name: 'tavrin-note-drafts',
  stores: ['drafts'],
  failure: 'note_draft',
});

/** Each surface has its own, since it alone shows it until it is saved. */
export const readNoteDraft = (surface: string): Promise<NoteDraft | undefined> =>
  run('drafts', 'readonly', (drafts) => drafts.get(surface));

export const keepNoteDraft = (surface: string, draft: NoteDraft) =>
  run('drafts', 'readwrite', (drafts) => drafts.put(draft, surface));

export const dropNoteDraft = (surface: string) =>
  run('drafts', 'readwrite', (drafts) => drafts.delete(surface));
