import { useLayoutEffect, useRef, useState } from 'react';

// biome-ignore lint/suspicious/noExplicitAny: each function keeps its own arguments and answer.
type Functions = Record<string, (...args: any[]) => unknown>;

/** Functions that stay the same over all renders and do what the newest ones would: rows that get them need not render again. */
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
