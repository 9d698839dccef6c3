import { useEffect, useState } from 'react';
import type { useReferenceSearch } from './useReferenceSearch';

type Search = ReturnType<typeof useReferenceSearch>;

const PATIENCE_MS = 300;

/**
 * Shows the last matches until the next ones arrive, since the list would otherwise flicker at every
 * key.
 */
export function useSteadySearch({ matches, pending }: Search): Search {
  const [last, keep] = useState<Search>({ matches, pending });
  useEffect(() => {
    const timer = setTimeout(keep, pending ? PATIENCE_MS : 0, { matches, pending });
    return () => clearTimeout(timer);
  }, [matches, pending]);
  return pending ? last : { matches, pending };
}
