import { useLayoutEffect, useRef, useState } from 'react';

// biome-ignore lint/suspicious/noExplicitAny: each function keeps its own types.
type Functions = Record<string, (...args: any[]) => unknown>;

/** Functions that stay the same but run their newest version, so that rows need not render again. */
export function useStableFunctions<Actions extends Functions>(actions: Actions): Actions {
  const latest = useRef(actions);
  useLayoutEffect(() => {
    latest.current = actions;
  });
  const [stable] = useState(
    () =>
      Object.fromEntries(
        Object.keys(actions).map((name) => [
          name,
          (...args: unknown[]) => latest.current[name]?.(...args),
        ]),
      ) as Actions,
  );
  return stable;
}
