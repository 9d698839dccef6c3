import type { ReframerThought } from '../../records/reframer/reframerThought';

export const ALL_TAGS_FILTER = '__ALL__';

/** The tags that thoughts must have to be shown. Empty if all thoughts are shown. */
export function getChosenTags(filter: readonly string[], tags: readonly string[]): string[] {
  return filter.includes(ALL_TAGS_FILTER) ? [] : filter.filter((tag) => tags.includes(tag));
}

/** Turns a tag on or off. Tags that no thought has now stay, as the next sync may bring one. */
export function chooseTag(filter: readonly string[], tag: string): string[] {
  const chosen = filter.includes(ALL_TAGS_FILTER) ? [] : filter;
  if (tag === ALL_TAGS_FILTER) return [ALL_TAGS_FILTER];
  const next = chosen.includes(tag) ? chosen.filter((one) => one !== tag) : [...chosen, tag];
  return next.length ? next : [ALL_TAGS_FILTER];
}

export function getTags(thoughts: readonly ReframerThought[]): string[] {
  return [...new Set(thoughts.flatMap(({ tags }) => tags))];
}

/** Replaces a tag by `names`. An empty list removes the tag. */
export function replaceTag(
  thoughts: readonly ReframerThought[],
  tag: string,
  names: readonly string[],
): ReframerThought[] {
  return thoughts.map((thought) =>
    thought.tags.includes(tag)
      ? {
          ...thought,
          tags: [...new Set(thought.tags.flatMap((one) => (one === tag ? names : one)))],
        }
      : thought,
  );
}
