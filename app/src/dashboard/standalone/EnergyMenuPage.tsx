import { useTaskActions } from '../../tasks/useTaskActions';
import { useTaskLists } from '../../tasks/useTaskLists';
import NeuroMenu, { type NeuroMenuProps } from '../../tools/energy/NeuroMenu';

/** The energy menu on a page without a dashboard, so it gets the tasks itself. */
export default function EnergyMenuPage(
  props: Pick<NeuroMenuProps, 'playSound' | 'titleControl' | 'initialMode'>,
) {
  const { addTask, archiveBingoRecords } = useTaskActions({
    ...useTaskLists(),
    playSound: props.playSound,
  });
  return (
    <NeuroMenu
      {...props}
      enableBingo
      onAddToTodo={addTask}
      onArchiveCompleted={archiveBingoRecords}
    />
  );
}
