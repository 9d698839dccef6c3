import { type CSSProperties, type DragEvent, memo, type ReactNode } from 'react';
import type { LayoutItem, ModuleId } from '../../records/layout/layoutItems';
import { afterFirstScreen } from '../../services/afterFirstScreen';
import { lazyWithRetry } from '../../services/lazyWithRetry';
import type { CardToolsProps } from './CardTools';

const CardTools = lazyWithRetry(() => import('./CardTools'), 'layout-card-tools', null);
afterFirstScreen.then(CardTools.preload);

type DashboardGridItemProps = Omit<CardToolsProps, 'item'> & {
  item: LayoutItem;
  children: ReactNode;
  isLayoutEditing: boolean;
  isZen: boolean;
  isDragging: boolean;
  isDragOver: boolean;
  isMaximized: boolean;
  onDragStart?: (event: DragEvent<HTMLElement>, id: ModuleId) => void;
  onDragEnter?: (event: DragEvent<HTMLElement>, id: ModuleId) => void;
  onDragEnd?: () => void;
};

/** The place of one module on the grid. */
export const DashboardGridItem = memo(function DashboardGridItem({
  item,
  children,
  isLayoutEditing,
  isZen,
  isDragging,
  isDragOver,
  isMaximized,
  onDragStart,
  onDragEnter,
  onDragEnd,
  ...tools
}: DashboardGridItemProps) {
  const { id, visible, colSpan, rowSpan } = item;
  if (!visible && !isLayoutEditing) return null;

  const look = isLayoutEditing
    ? `hover-area cursor-move ${isDragging ? DRAGGED : isDragOver ? ENTERED : RESTING}`
    : isZen
      ? item.zenVisible
        ? 'z-(--layer-lifted) shadow-popover'
        : 'invisible opacity-0'
      : '';
  // Zen mode's rings stand around the cards, and would be cut off.
  const isOpen = isZen || id === 'timer' || id === 'breath';
  return (
    <div
      data-dashboard-card={id}
      inert={isMaximized}
      aria-hidden={isMaximized}
      draggable={isLayoutEditing && !tools.isResizing}
      onDragStart={(event) => {
        // A task that is dragged out of its module is none of the card's business.
        if (event.target === event.currentTarget) onDragStart?.(event, id);
      }}
      onDragEnter={(event) => onDragEnter?.(event, id)}
      onDragOver={(event) => event.preventDefault()}
      onDragEnd={onDragEnd}
      style={{ '--columns': colSpan, '--rows': rowSpan } as CSSProperties}
      className={`relative col-span-2 row-span-(--rows) min-w-0 scroll-mt-6 rounded-card transition-[opacity,visibility,scale,box-shadow] duration-(--motion-enter) ease-enter md:col-span-(--columns) ${look}`}
    >
      <div
        // What is moved about is not used, and its keys do not act.
        inert={isLayoutEditing}
        className={`size-full contain-layout contain-size ${isOpen ? '' : 'overflow-hidden rounded-card shadow-card'} ${
          visible ? '' : 'opacity-50 grayscale'
        }`}
      >
        {children}
      </div>
      {isLayoutEditing && <CardTools item={item} {...tools} />}
    </div>
  );
});

const DRAGGED = 'scale-98 opacity-20 outline-2 outline-muted outline-dashed';
const ENTERED = 'scale-102 ring-2 ring-success';
const RESTING = 'ring-1 ring-line-strong hover:scale-102 hover:ring-2 hover:ring-accent';
