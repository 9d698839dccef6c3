type Key = Pick<KeyboardEvent, 'key' | 'preventDefault'>;

/** Moves the focus between the entries of a menu. Returns whether the key was one for that. */
export function moveInMenu(event: Key, menu: HTMLElement | null): boolean {
  const entries = [...(menu?.querySelectorAll<HTMLElement>('button:enabled') ?? [])];
  const at = entries.indexOf(document.activeElement as HTMLElement);
  const next = { ArrowDown: at + 1, ArrowUp: Math.max(at, 0) - 1, Home: 0, End: -1 }[event.key];
  if (next === undefined) return false;
  event.preventDefault();
  entries.at(next % entries.length)?.focus();
  return true;
}
