import { useCallback, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { useAsyncStickyState } from '../../hooks/useAsyncStickyState';
import {
  changeNotes,
  type DesktopNote,
  NOTES_KEY,
  type NoteChanges,
  type NoteDraft,
  readDesktopNotes,
  recoverChanges,
} from '../../records/notes/desktopNotes';
import { dropNoteDraft, keepNoteDraft, readNoteDraft } from './noteDrafts';

/**
 * The seven notes, stored with every key stroke. What could not be stored stays on the screen and
 * in a database of its own, and is tried again with the next change or start.
 */
export function useDesktopNotes(surface: string) {
  const [stored, update] = useAsyncStickyState<readonly DesktopNote[]>(NO_NOTES, NOTES_KEY);
  const [pending, setPending] = useState(NO_CHANGES);
  // Several changes may come before the next render, so the state alone would be too old.
  const latest = useRef(pending);
  const notes = useMemo(() => changeNotes(stored, pending), [stored, pending]);

  const save = useCallback(
    (change: NoteChanges = NO_CHANGES, notifyError = false) => {
      const hadFailed = latest.current !== NO_CHANGES;
      const changes = { ...latest.current, ...change };
      let basis = NO_NOTES;
      const isSaved = update(
        (notes) => {
          basis = notes;
          return changeNotes(notes, changes);
        },
        { notifyError },
      );
      latest.current = isSaved ? NO_CHANGES : changes;
      setPending(latest.current);
      if (isSaved && !hadFailed) return;
      const kept = isSaved ? dropNoteDraft(surface) : keepNoteDraft(surface, { changes, basis });
      kept.catch((error) => console.warn('Error keeping a note apart', error));
    },
    [surface, update],
  );

  const takeBack = useEffectEvent((draft?: NoteDraft) => {
    if (!draft) return;
    latest.current = { ...recoverChanges(notes, draft), ...latest.current };
    save();
  });
  useEffect(() => {
    readNoteDraft(surface).then(takeBack, (error) => console.warn('Error reading a note', error));
  }, [surface]);

  return {
    notes,
    save,
    /** Says what is in the way, and where to make room. */
    retry: () => save(NO_CHANGES, true),
    hasFailed: pending !== NO_CHANGES,
  };
}

const NO_NOTES = readDesktopNotes([]);
const NO_CHANGES: NoteChanges = {};
