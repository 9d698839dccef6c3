/*
 * Lays out the cards and gives each one its module and edit handlers. While editing, `CardMoves`
 * runs beside the grid without rendering anything and reports its state and handlers through
 * `setMoves`; the grid passes them on to the cards. The contents of modules are created apart from
 * that state, so dragging and resizing update the cards' frames only. Outside editing the grid
 * shows `shownLayout`, and while editing the whole sorted layout, hidden cards included.
 */
import { type ReactNode, useMemo, useState } from 'react';
import { LAYOUT_CONSTRAINTS } from '../../records/layout/cardSizes';
import type { ModuleId } from '../../records/layout/layoutItems';
import { afterFirstScreen } from '../../services/afterFirstScreen';
import { lazyWithRetry } from '../../services/lazyWithRetry';
import type { PlaySound } from '../../services/useSound';
import type { Moves } from './CardMoves';
import { sortCards } from './cardOrder';
import { DashboardGridItem } from './DashboardGridItem';
import type { DashboardLayout } from './useDashboardLayout';

/**
 * Loaded on demand to keep the first screen small, and fetched right after it so that editing can
 * start without a wait.
 */
const CardMoves = lazyWithRetry(() => import('./CardMoves'), 'layout-card-moves', null);
afterFirstScreen().then(CardMoves.preload);
const EmptyCanvas = lazyWithRetry(() => import('./EmptyCanvas'), 'empty-canvas', null);
afterFirstScreen().then(EmptyCanvas.preload);

/**
 * Renders a module. This function must stay the same while tasks and cards change, so that a
 * changed task renders no other module. Modules read their records themselves.
 */
export type RenderModule = (id: ModuleId, isMaximized?: boolean) => ReactNode;

type DashboardGridProps = DashboardLayout & {
  playSound: PlaySound;
  isZen: boolean;
  maximizedId: ModuleId | null;
  renderModule: RenderModule;
};

/** The grid of cards, with two columns if there is room. */
export function DashboardGrid({
  isZen,
  maximizedId,
  renderModule,
  playSound,
  ...dashboard
}: DashboardGridProps) {
  const { layout, shownLayout, isLayoutEditing } = dashboard;
  // React skips a child whose element is the same object as before, so keeping the elements lets a
  // card change its size or place without rendering its module. Elements of cards that are not
  // shown cost little, as they render only once placed in the grid.
  const modules = useMemo(() => {
    const ids = Object.keys(LAYOUT_CONSTRAINTS) as ModuleId[];
    return new Map(ids.map((id) => [id, renderModule(id)]));
  }, [renderModule]);

  // Undefined until `CardMoves` has loaded and reported, so cards have no drag or resize handlers
  // up to then and each use needs `?.`.
  const [moves, setMoves] = useState<Moves>();
  // The check of `moves` comes first for a reason: `moves?.draggedId` would be undefined before
  // the first report, which is not null and would count as a drag. During a move, transitions are
  // off so that cards follow the pointer directly.
  const isMoving = moves && (moves.isResizing || moves.draggedId !== null);

  return (
    <>
      {isLayoutEditing && (
        <div
          aria-hidden="true"
          className="pointer-events-none fixed inset-0 bg-[radial-gradient(circle,#6366f1_1px,transparent_1px)] bg-size-[20px_20px] opacity-20"
        />
      )}
      {isLayoutEditing && <CardMoves {...dashboard} playSound={playSound} onChange={setMoves} />}
      <div
        {...moves?.follow}
        className={`grid min-h-[400px] origin-top auto-rows-[24px] grid-cols-2 gap-4 transition-[scale] duration-(--motion-enter) md:grid-cols-6 md:gap-6 ${
          isLayoutEditing ? 'scale-95' : ''
        } ${isZen ? 'zen-grid' : ''} ${isMoving ? 'select-none *:transition-none' : ''}`}
      >
        {!shownLayout.length && (
          <EmptyCanvas
            isLayoutEditing={isLayoutEditing}
            onEdit={() => dashboard.setIsLayoutEditing(true)}
          />
        )}
        {(isLayoutEditing ? sortCards(layout) : shownLayout).map((item) => (
          <DashboardGridItem
            key={item.id}
            item={item}
            isLayoutEditing={isLayoutEditing}
            isZen={isZen}
            isResizing={moves?.isResizing}
            isDragging={item.id === moves?.draggedId}
            isDragOver={item.id === moves?.overId}
            isMaximized={item.id === maximizedId}
            onDragStart={moves?.handleCardDragStart}
            onDragEnter={moves?.handleCardDragEnter}
            onDragEnd={moves?.handleCardDragEnd}
            onResizeStart={moves?.startCardResize}
            onCycleSize={moves?.cycleCardSize}
            onGrow={moves?.growCard}
            onToggleVisibility={dashboard.toggleModuleVisibility}
            onToggleZenVisibility={dashboard.toggleModuleZenVisibility}
            onMoveItem={dashboard.moveModule}
          >
            {modules.get(item.id)}
          </DashboardGridItem>
        ))}
      </div>
    </>
  );
}
