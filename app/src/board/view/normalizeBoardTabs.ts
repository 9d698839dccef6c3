/**
 * Cleans up the lists of tabs. Other programs have left names of fields and single letters among
 * them: if a list contains several of these, they are removed, except for those that cards use.
 */
export function normalizeBoardTabs(
  userTabs: readonly unknown[] = [],
  archivedTabs: readonly unknown[] = [],
  itemTabs: readonly string[] = [],
): { userTabs: string[]; archivedTabs: string[] } {
  const used = new Set(itemTabs.map((name) => name.trim()));
  const archived = cleanNames(archivedTabs, used);
  return {
    userTabs: cleanNames(userTabs, used).filter((name) => !archived.includes(name)),
    archivedTabs: archived,
  };
}

export function arraysEqual(left: readonly unknown[], right: readonly unknown[]): boolean {
  return (
    left === right ||
    (left.length === right.length && left.every((entry, index) => entry === right[index]))
  );
}

function cleanNames(names: readonly unknown[], used: ReadonlySet<string>): string[] {
  const texts = names.flatMap((name) => (typeof name === 'string' && name.trim()) || []);
  const unique = [...new Set(texts)];
  const kept = unique.filter((name) => used.has(name) || !isStray(name));
  const areStrays = unique.length - kept.length >= 3 && !unique.every(isStray);
  return areStrays ? kept : unique;
}

const STRAY = [
  /^(?:body|title|subtitle|description|icon|image|cover|url|domain|hostname|author|new)$/i,
  /^[a-z]$/i,
  /^\d{4}$/,
  // Nothing but emoji, which may be joined to a single one.
  /^(?:\p{Emoji_Presentation}|\p{Extended_Pictographic}|\u200d|\ufe0f)+$/u,
];

const isStray = (name: string) => STRAY.some((form) => form.test(name));
