import { useCallback } from 'react';
import { useStickyState } from '../../hooks/useStickyState';
import { type CycleSettings, DEFAULT_CYCLE_SETTINGS } from '../../records/cycle/cycleSettings';

/** The calendar reads the same settings, so it shows each change at once. */
export function useCycleData() {
  // A copy that is brought back may hold nothing but null for them.
  const [stored, store] = useStickyState<CycleSettings | null>(
    DEFAULT_CYCLE_SETTINGS,
    'nefo-cycle',
  );
  const setCycleData = useCallback(
    (change: (latest: CycleSettings) => CycleSettings) =>
      store((latest) => change(latest ?? DEFAULT_CYCLE_SETTINGS)),
    [store],
  );
  return { cycleData: stored ?? DEFAULT_CYCLE_SETTINGS, setCycleData };
}
