import { useStickyState } from '../../hooks/useStickyState';
import { DEFAULT_CYCLE_SETTINGS } from '../../records/cycle/cycleSettings';

/** The stored settings of the cycle. The calendar reads them too, and shows each change at once. */
export function useCycleData() {
  const [cycleData, setCycleData] = useStickyState(DEFAULT_CYCLE_SETTINGS, 'nefo-cycle');
  return { cycleData, setCycleData };
}
