import { aShownText } from '../../records/read/readFields';
import type { ReframerThought } from '../../records/reframer/reframerThought';
import { REFRAMER_PRESET_SETS } from './reframerPresets';

const DEFAULT_REFRAMER_TAG = 'General';

const PRESETS = Object.values(REFRAMER_PRESET_SETS).flat();
const PRESET_THOUGHT_IDS = new Set(PRESETS.map(({ id }) => id));
const PRESET_TAGS = new Set(PRESETS.map(({ id, tags }) => [id, ...tags].join('|')));
const PRESET_PAIR_IDS = new Map(PRESETS.map(({ id, neg, pos }) => [`${neg}::${pos}`, id]));

export function getPresetThoughts(language: unknown): ReframerThought[] {
  return structuredClone(REFRAMER_PRESET_SETS[reframerLanguage(language)]);
}

export function reframerLanguage(language: unknown): keyof typeof REFRAMER_PRESET_SETS {
  return typeof language === 'string' && /^zh/i.test(language) ? 'zh-CN' : 'en';
}

/** Reads the stored thoughts. A record without an id gets the same new id on every device. */
export function normalizeReframerThoughts(
  value: unknown,
  defaultTag = DEFAULT_REFRAMER_TAG,
): ReframerThought[] {
  if (!Array.isArray(value)) return [];
  const counts = new Map<string, number>();
  return value.flatMap((stored) => {
    const neg = toText(stored?.neg);
    const pos = toText(stored?.pos);
    if (!neg || !pos) return [];
    const tags = resolveThoughtTags(stored, defaultTag);
    const key = [neg, pos, tags.join('|')].join('::');
    const duplicate = counts.get(key) ?? 0;
    counts.set(key, duplicate + 1);
    const id = stored.id || deriveThoughtId(neg, pos, tags, duplicate);
    const isWhole = id === stored.id && neg === stored.neg && pos === stored.pos;
    // A complete record is returned as the same object, so that callers can see that nothing changed.
    return isWhole && JSON.stringify(tags) === JSON.stringify(stored.tags)
      ? stored
      : { ...stored, neg, pos, tags, id };
  });
}

export function createReframerThought(
  pair: { neg: string; pos: string; tags?: string[] },
  defaultTag?: string,
): ReframerThought | null {
  const random = Math.random().toString(36).slice(2, 8);
  const id = `thought-${Date.now()}-${random}`;
  return normalizeReframerThoughts([{ ...pair, id }], defaultTag)[0] ?? null;
}

export function isPresetThoughtList(value: unknown): boolean {
  const thoughts = normalizeReframerThoughts(value);
  return thoughts.length > 0 && thoughts.every(({ id }) => PRESET_THOUGHT_IDS.has(id));
}

/** Whether each preset has the tags that it came with, in any language, and none that the user renamed or removed. */
export function havePresetTags(thoughts: readonly ReframerThought[]): boolean {
  return thoughts.every(({ id, tags }) => PRESET_TAGS.has([id, ...tags].join('|')));
}

/** Replaces thoughts of the list by those with the same id in `overrides`, and keeps the order. */
export function applyThoughtOverrides(
  value: unknown,
  overrides: readonly ReframerThought[],
  defaultTag?: string,
): ReframerThought[] {
  const byId = new Map(overrides.map((thought) => [thought.id, thought]));
  return normalizeReframerThoughts(value, defaultTag).map((thought) => ({
    ...thought,
    ...byId.get(thought.id),
  }));
}

export function hashThoughtKey(text: string): string {
  let hash = 0;
  for (let at = 0; at < text.length; at += 1) hash = (hash * 31 + text.charCodeAt(at)) | 0;
  return Math.abs(hash).toString(36);
}

/** An id from the thought's texts, the same on every device. `duplicate` counts equal thoughts. */
export function deriveThoughtId(
  neg: string,
  pos: string,
  tags: readonly string[],
  duplicate: number,
): string {
  const preset = PRESET_PAIR_IDS.get(`${neg}::${pos}`);
  return preset ?? `thought-${hashThoughtKey([neg, pos, tags.join('|'), duplicate].join('::'))}`;
}

/** Older records have a single `tag` instead of `tags`. */
export function resolveThoughtTags(
  { tags, tag }: { tags?: unknown; tag?: unknown },
  defaultTag: string,
) {
  const named = (Array.isArray(tags) ? tags : [tag]).map(toText).filter(Boolean);
  return named.length ? named : [defaultTag || DEFAULT_REFRAMER_TAG];
}

function toText(value: unknown): string {
  return String(aShownText(value || '')).trim();
}
