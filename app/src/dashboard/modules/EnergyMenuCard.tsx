/*
 * Connects the energy menu to the task actions and to the dashboard's maximizing. `playSound` and
 * `isMaximized` pass through in `module`, and the size is also read here: unless the card is
 * maximized, the bingo gets its compact form.
 */
import { memo } from 'react';
import type { ModuleId } from '../../records/layout/layoutItems';
import type { useTaskActions } from '../../tasks/useTaskActions';
import NeuroMenu, { type NeuroMenuProps } from '../../tools/energy/NeuroMenu';

type EnergyMenuCardProps = Pick<NeuroMenuProps, 'playSound' | 'isMaximized'> & {
  toggleModuleMaximize: (id: ModuleId) => void;
  actions: ReturnType<typeof useTaskActions>;
};

export default memo(function EnergyMenuCard({
  toggleModuleMaximize,
  actions,
  ...module
}: EnergyMenuCardProps) {
  return (
    <NeuroMenu
      {...module}
      enableBingo
      bingoCompact={!module.isMaximized}
      toggleMaximize={() => toggleModuleMaximize('neuroMenu')}
      onAddToTodo={actions.addTask}
      onArchiveCompleted={actions.archiveBingoRecords}
    />
  );
});
