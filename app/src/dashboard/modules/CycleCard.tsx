import { memo } from 'react';
import { useStickyState } from '../../hooks/useStickyState';
import { DEFAULT_CYCLE_SETTINGS } from '../../records/cycle/cycleSettings';
import CycleTracker from '../../tools/cycle/CycleTracker';
import type { ModuleProps } from '../../ui/moduleProps';

/** The calendar reads the same settings, so it shows each change at once. */
export default memo(function CycleCard({ titleControl }: Pick<ModuleProps, 'titleControl'>) {
  const [cycleData, setCycleData] = useStickyState(DEFAULT_CYCLE_SETTINGS, 'nefo-cycle');
  return <CycleTracker {...{ cycleData, setCycleData, titleControl }} />;
});
