import type { ReframerThought } from '../../records/reframer/reframerThought';

export const ALL_TAGS_FILTER = '__ALL__';

/** The tags that narrow the choice; none when every thought is wanted. */
export function getChosenTags(filter: readonly string[], tags: readonly string[]): string[] {
  return filter.includes(ALL_TAGS_FILTER) ? [] : filter.filter((tag) => tags.includes(tag));
}

/** Turns a tag on or off. Names that no thought has any more may come back with the next sync. */
export function chooseTag(filter: readonly string[], tag: string): string[] {
  const chosen = filter.includes(ALL_TAGS_FILTER) ? [] : filter;
  if (tag === ALL_TAGS_FILTER) return [ALL_TAGS_FILTER];
  const next = chosen.includes(tag) ? chosen.filter((one) => one !== tag) : [...chosen, tag];
  return next.length ? next : [ALL_TAGS_FILTER];
}

export function getTags(thoughts: readonly ReframerThought[]): string[] {
  return [...new Set(thoughts.flatMap(({ tags }) => tags))];
}

/** Gives the tag another name, or takes it away. */
export function replaceTag(
  thoughts: readonly ReframerThought[],
  tag: string,
  names: readonly string[],
  now: string,
): ReframerThought[] {
  return thoughts.map((thought) =>
    thought.tags.includes(tag)
      ? {
          ...thought,
          tags: [...new Set(thought.tags.flatMap((one) => (one === tag ? names : one)))],
          updatedAt: now,
        }
      : thought,
  );
}
