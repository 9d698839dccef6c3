import { useStickyState } from '../../hooks/useStickyState';
import { DEFAULT_CYCLE_SETTINGS } from '../../records/cycle/cycleSettings';

/** The calendar reads the same settings, so it shows each change at once. */
export function useCycleData() {
  const [cycleData, setCycleData] = useStickyState(DEFAULT_CYCLE_SETTINGS, 'nefo-cycle');
  return { cycleData, setCycleData };
}
