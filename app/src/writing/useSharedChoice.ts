import { useState } from 'react';
import { useStableFunctions } from '../hooks/useStableFunctions';
import { useStickyState } from '../hooks/useStickyState';

/** What this window shows, and what all windows shared when it was decided. */
type Choice<Value> = { chosen: Value; shared: Value };

/** By key, since a module and its large view show the same. */
const choices = new Map<string, Choice<unknown>>();

/**
 * A choice that all windows share. When another window chooses, this one follows, unless `stays` answers true: somebody
 * may be writing here, in a text that would go out of sight. Then this window keeps its own until the next choice.
 */
export function useSharedChoice<Value>(
  first: Value,
  key: string,
  stays: (chosen: Value, next: Value) => boolean,
) {
  const [shared, share] = useStickyState(first, key);
  const decide = (chosen: () => Value) => {
    const known = choices.get(key) as Choice<Value> | undefined;
    return known?.shared === shared ? known : keep({ chosen: chosen(), shared });
  };
  const keep = (choice: Choice<Value>) => {
    choices.set(key, choice);
    return choice;
  };
  const [held, hold] = useState(() => decide(() => shared));
  if (shared !== held.shared) {
    hold(decide(() => (stays(held.chosen, shared) ? held.chosen : shared)));
  }

  const { choose } = useStableFunctions({
    choose(next: Value) {
      hold(keep({ chosen: next, shared: next }));
      share(next);
    },
  });
  return [held.chosen, choose] as const;
}
