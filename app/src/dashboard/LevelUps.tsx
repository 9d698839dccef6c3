import type { PlaySound } from '../services/useSound';
import { useTaskList } from '../tasks/useTaskList';
import { useCelebration } from './useCelebration';
import { useLevel } from './useLevel';

type LevelUpsProps = { xpMultiplier: number; playSound: PlaySound };

/** Celebrates new levels. A component of its own, so that a changed task does not render the page. */
export function LevelUps({ xpMultiplier, playSound }: LevelUpsProps) {
  const [tasks] = useTaskList('nefo-tasks');
  const [archivedTasks] = useTaskList('nefo-archived-tasks');
  const { onLevelUp, celebration } = useCelebration(playSound);
  useLevel({ tasks, archivedTasks, xpMultiplier, onLevelUp });
  return celebration;
}
