/*
 * Feeds the tracker with the data of its hook; the memo skips renders in which `titleControl` is
 * unchanged.
 */
import { memo } from 'react';
import CycleTracker from '../../tools/cycle/CycleTracker';
import { useCycleData } from '../../tools/cycle/useCycleData';
import type { ModuleProps } from '../../ui/moduleProps';

export default memo(function CycleCard({ titleControl }: Pick<ModuleProps, 'titleControl'>) {
  return <CycleTracker {...useCycleData()} titleControl={titleControl} />;
});
