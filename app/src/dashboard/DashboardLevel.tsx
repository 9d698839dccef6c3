import { LevelBadge } from './chrome/LevelBadge';
import { useDashboardTasks } from './modules/DashboardTasks';
import { useLevel } from './useLevel';

/** Apart from the dashboard, which need not render whenever a task changes. */
export function DashboardLevel({ xpMultiplier }: { xpMultiplier: number }) {
  return <LevelBadge {...useLevel({ ...useDashboardTasks(), xpMultiplier })} />;
}
