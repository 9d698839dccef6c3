import { LevelBadge } from './chrome/LevelBadge';
import { useDashboardTasks } from './modules/DashboardTasks';
import { useLevel } from './useLevel';

/** A component of its own, so that a changed task renders only this and not the whole dashboard. */
export function DashboardLevel({ xpMultiplier }: { xpMultiplier: number }) {
  return <LevelBadge {...useLevel({ ...useDashboardTasks(), xpMultiplier })} />;
}
