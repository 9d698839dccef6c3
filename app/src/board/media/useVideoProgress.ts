import { useSyncExternalStore } from 'react';
import { listenToStorage, parseOr, readText, storeText } from '../../storage/storedText';
import { isRecord } from '../../utils/isRecord';
import type { VideoProgress } from '../boardProps';

export type VideoProgressMap = Readonly<Record<string, VideoProgress>>;

const KEY = 'nefo-video-progress';
const CHANGED = 'board-video-progress';

/** Where each video was left, in this window or another one. */
export function useVideoProgress(): [VideoProgressMap, typeof saveVideoProgress] {
  return [useSyncExternalStore(listen, readVideoProgress), saveVideoProgress];
}

/** A playing video tells this every second, so only those hear of it who ask for positions. */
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
    // Nothing that the user wrote is lost, and the next second tries again.
    console.warn('The position of a video could not be stored:', error);
  }
}

/** What was watched to its end begins anew. */
export function getStartTime(progress: unknown): number {
  const { currentTime, duration } = toProgress(progress);
  return duration > 0 && currentTime > duration - 1 ? 0 : currentTime;
}

/** Older entries are the bare seconds, and imports bring anything. */
function toProgress(progress: unknown): VideoProgress {
  const { currentTime, duration } = isRecord(progress) ? progress : { currentTime: progress };
  return { currentTime: toSeconds(currentTime), duration: toSeconds(duration) };
}

function toSeconds(value: unknown): number {
  return typeof value === 'number' && value > 0 && Number.isFinite(value) ? value : 0;
}

let latest: { text: string | null; progress: VideoProgressMap } = { text: null, progress: {} };

/** While one video plays, the records of all others stay the same objects, and their cards as they are. */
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
