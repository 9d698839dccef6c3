import { useSyncExternalStore } from 'react';
import { listenToStorage, parseOr, readText, storeText } from '../../storage/storedText';
import { isRecord } from '../../utils/isRecord';
import type { VideoProgress } from '../cardProps';

export type VideoProgressMap = Readonly<Record<string, VideoProgress>>;

const KEY = 'nefo-video-progress';
const CHANGED = 'board-video-progress';

/** The stored positions of all videos, kept up to date, and the function to store one. */
export function useVideoProgress(): [VideoProgressMap, typeof saveVideoProgress] {
  return [useSyncExternalStore(listen, readVideoProgress), saveVideoProgress];
}

/**
 * Stores the position of a video. A playing video does this every second, so only the components that
 * use `useVideoProgress` are told, not all readers of page storage.
 */
export function saveVideoProgress(videoId: string, progress: number | VideoProgress) {
  const currentTime = typeof progress === 'number' ? progress : progress?.currentTime;
  if (!videoId || !Number.isFinite(currentTime) || currentTime < 0) return;
  const stored = readRecords(readText(KEY));
  const before = stored[videoId];
  const duration = toProgress(progress).duration || toProgress(before).duration;
  const after = { ...(isRecord(before) ? before : {}), currentTime, duration };
  if (JSON.stringify(after) === JSON.stringify(before)) return;
  try {
    storeText(KEY, JSON.stringify({ ...stored, [videoId]: after }));
    window.dispatchEvent(new Event(CHANGED));
  } catch (error) {
    // The next position is stored a second later, so this failure needs no message to the user.
    console.warn('The position of a video could not be stored:', error);
  }
}

/** Where a video starts: at its stored position, or at the beginning if it was watched to the end. */
export function getStartTime(progress: unknown): number {
  const { currentTime, duration } = toProgress(progress);
  return duration > 0 && currentTime > duration - 1 ? 0 : currentTime;
}

/** Older versions stored only the seconds, and imported files may hold anything. */
function toProgress(progress: unknown): VideoProgress {
  const { currentTime, duration } = isRecord(progress) ? progress : { currentTime: progress };
  return { currentTime: toSeconds(currentTime), duration: toSeconds(duration) };
}

function toSeconds(value: unknown): number {
  return typeof value === 'number' && value > 0 && Number.isFinite(value) ? value : 0;
}

let latest: { text: string | null; progress: VideoProgressMap } = { text: null, progress: {} };

/**
 * The positions of other videos stay the same objects while one plays, so that their cards aren't
 * rendered again.
 */
function readVideoProgress(): VideoProgressMap {
  const text = readText(KEY);
  if (text !== latest.text) {
    const progress = Object.entries(readRecords(text)).map(([id, stored]) => {
      const before = latest.progress[id];
      const after = toProgress(stored);
      const isSame =
        before?.currentTime === after.currentTime && before.duration === after.duration;
      return [id, isSame ? before : after];
    });
    latest = { text, progress: Object.fromEntries(progress) };
  }
  return latest.progress;
}

function readRecords(text: string | null): Record<string, unknown> {
  const stored = parseOr<unknown>(text, null);
  return isRecord(stored) ? stored : {};
}

function listen(onChange: () => void): () => void {
  const stopListening = listenToStorage((key) => (key === KEY || key === null) && onChange());
  window.addEventListener(CHANGED, onChange);
  return () => {
    stopListening();
    window.removeEventListener(CHANGED, onChange);
  };
}
