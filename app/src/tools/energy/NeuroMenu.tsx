import { useLayoutEffect, useState } from 'react';
import { useStickyState } from '../../hooks/useStickyState';
import type { Task } from '../../records/task/task';
import { Card, maximizedCardClass } from '../../ui/Card';
import type { ModuleProps } from '../../ui/moduleProps';
import { EnergyBingo } from './bingo/EnergyBingo';
import { EnergyMenuView } from './EnergyMenuView';
import { useEnergyMenu } from './useEnergyMenu';

export type NeuroMenuProps = Pick<
  ModuleProps,
  'playSound' | 'isMaximized' | 'toggleMaximize' | 'titleControl'
> & {
  /** The view that the page's address asks for. */
  initialMode?: string | null;
  /** Both answer whether the tasks were stored. */
  onAddToTodo: (title: string, fields?: Partial<Task>) => boolean;
  onArchiveCompleted: (records: readonly Task[]) => boolean;
};

/** The user's own small actions that lift energy, as a menu or as a bingo card. */
export default function NeuroMenu({
  initialMode,
  onAddToTodo,
  onArchiveCompleted,
  ...module
}: NeuroMenuProps) {
  const energy = useEnergyMenu();
  const [mode, setMode] = useStickyState('menu', 'nefo-energy-standalone-mode');
  const [isEditing, setEditing] = useState(false);

  useLayoutEffect(() => {
    if (initialMode === 'menu' || initialMode === 'bingo') setMode(initialMode);
  }, [initialMode, setMode]);

  const act = (title: string, isDone: boolean) => {
    module.playSound('recharge');
    if (!isDone) return onAddToTodo(title);
    const now = new Date().toISOString();
    return onAddToTodo(title, { done: true, completedAt: now, updatedAt: now });
  };

  return (
    <Card
      className={`relative flex flex-col ${module.isMaximized ? maximizedCardClass : 'h-full'}`}
    >
      {mode === 'bingo' ? (
        <EnergyBingo
          {...module}
          {...energy}
          onArchiveCompleted={onArchiveCompleted}
          onBack={() => setMode('menu')}
          onEdit={() => {
            setMode('menu');
            setEditing(true);
          }}
        />
      ) : (
        <EnergyMenuView
          {...module}
          {...{ energy, isEditing, setEditing }}
          onAct={act}
          onPlayBingo={() => setMode('bingo')}
        />
      )}
    </Card>
  );
}
