/*
 * Keeps one place for each note slot under a key that contains the surface: the stored text is
 * read once when a memory is created, `get` checks a place before giving it out, and `set` changes
 * the same object and stores it whole.
 */
import { useState } from 'react';
import type { NoteSlot } from '../../bridge/desktopNotes';
import { parseOr, readText, writeText } from '../../storage/storedText';
import { isRecord } from '../../utils/isRecord';

export type Selection = readonly [start: number, end: number];

/** Remembers caret and scroll position of each note on this surface. A failure does no harm. */
export function useNoteMemory(surface: string) {
  const [carets] = useState(() => createMemory(`nefo-desktop-note-caret-${surface}`, isSelection));
  const [offsets] = useState(() => createMemory(`nefo-desktop-note-scroll-${surface}`, isOffset));
  return { carets, offsets };
}

function createMemory<Place>(key: string, isPlace: (place: unknown) => place is Place) {
  const stored = parseOr<unknown>(readText(key), null);
  const places: Record<number, unknown> = isRecord(stored) ? stored : {};
  return {
    get: (slot: NoteSlot): Place | undefined => {
      // Stored text may hold anything, so a place of the wrong shape counts as unknown.
      const place = places[slot];
      return isPlace(place) ? place : undefined;
    },
    set(slot: NoteSlot, place: Place) {
      places[slot] = place;
      // The object has changed already, so `get` gives the new place even when storing it fails.
      try {
        writeText(key, JSON.stringify(places));
      } catch {}
    },
  };
}

const isOffset = (place: unknown): place is number => typeof place === 'number';

const isSelection = (place: unknown): place is Selection =>
  Array.isArray(place) && place.length === 2 && place.every(isOffset);
