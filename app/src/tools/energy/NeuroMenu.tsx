/*
 * Switches one card between two views of the same energy menu: the list of actions, and a bingo
 * card when that is enabled. The menu data, the current view and the edit flag are held here,
 * above both views, because just one of them is mounted at a time. Each view gets callbacks to
 * open the other, and they go through `show`, which also moves the focus. Finished or planned
 * actions leave through the two task callbacks.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { useTranslation } from 'react-i18next';
import type { EnergyItem, EnergyMenu } from '../../records/energy/energyMenu';
import { getEnergyItemTitle } from '../../records/energy/energyTitles';
import type { Task } from '../../records/task/task';
import { Card, maximizedCardClass } from '../../ui/Card';
import type { ModuleProps } from '../../ui/moduleProps';
import { isWriting } from '../../writing/caret';
import { useSharedChoice } from '../../writing/useSharedChoice';
import { EnergyBingo } from './bingo/EnergyBingo';
import { EnergyMenuView } from './EnergyMenuView';
import { useEnergyMenu } from './useEnergyMenu';

export type NeuroMenuProps = Pick<
  ModuleProps,
  'playSound' | 'isMaximized' | 'toggleMaximize' | 'titleControl'
> & {
  /** Offers the bingo card, and stores which view and menu were shown last. */
  enableBingo?: boolean;
  bingoCompact?: boolean;
  /** The view that the page's address asks for. */
  initialMode?: string | null;
  /** Both return whether the tasks were stored. */
  onAddToTodo: (title: string, fields?: Partial<Task>) => boolean;
  onArchiveCompleted: (records: readonly Task[]) => boolean;
};

/** The user's own small actions that give energy, as a menu or as a bingo card. */
export default function NeuroMenu({
  enableBingo = false,
  bingoCompact = false,
  initialMode,
  onAddToTodo,
  onArchiveCompleted,
  ...module
}: NeuroMenuProps) {
  const { t } = useTranslation();
  const energy = useEnergyMenu(enableBingo);
  const [mode, setMode] = useSharedChoice('menu', 'nefo-energy-standalone-mode', isWriting);
  // Kept here rather than in the menu view, so that the edit button of the bingo card can set it
  // before that view is mounted.
  const [isEditing, setEditing] = useState(false);
  const card = useRef<HTMLElement>(null);

  // A layout effect runs before the browser paints, so the requested view appears without a flash
  // of the stored one. Null or an unknown value leaves the mode alone.
  useLayoutEffect(() => {
    if (initialMode === 'menu' || initialMode === 'bingo') setMode(initialMode);
  }, [initialMode, setMode]);

  // Without `flushSync` the new view would not be rendered yet, and the query below would find a
  // button of the old one.
  const show = (next: 'menu' | 'bingo') => {
    flushSync(() => setMode(next));
    // The pressed button went with its view, so the focus moves to the first button of the new one.
    card.current?.querySelector<HTMLElement>('.module-header-button')?.focus();
  };
  const getTitle = (item: EnergyItem, { type }: EnergyMenu) =>
    type === 'preset' ? getEnergyItemTitle(item, t) : item.title;
  // Passes on whether the task was stored. A done task gets one timestamp for both fields, so they
  // cannot differ.
  const act = (title: string, isDone: boolean) => {
    module.playSound('recharge');
    if (!isDone) return onAddToTodo(title);
    const now = new Date().toISOString();
    return onAddToTodo(title, { done: true, completedAt: now, updatedAt: now });
  };

  return (
    <Card
      ref={card}
      className={`relative flex flex-col ${module.isMaximized ? maximizedCardClass : 'h-full'}`}
    >
      {enableBingo && mode === 'bingo' ? (
        <EnergyBingo
          {...module}
          compact={bingoCompact}
          menus={energy.menus}
          menu={energy.menu}
          selectedIndex={energy.index}
          onSelectMenu={energy.selectMenu}
          getTitle={(item) => getTitle(item, energy.menu)}
          getSavedTitle={getTitle}
          onArchiveCompleted={onArchiveCompleted}
          onBack={() => show('menu')}
          onEdit={() => {
            // Set before `show`, whose synchronous render then already opens the menu in edit
            // mode.
            setEditing(true);
            show('menu');
          }}
        />
      ) : (
        <EnergyMenuView
          {...module}
          energy={energy}
          isEditing={isEditing}
          setEditing={setEditing}
          onAct={act}
          onPlayBingo={enableBingo ? () => show('bingo') : undefined}
        />
      )}
    </Card>
  );
}
