import { type CSSProperties, type DragEvent, memo, type ReactNode } from 'react';
import type { LayoutItem, ModuleId } from '../../records/layout/layoutItems';
import { afterFirstScreen } from '../../services/afterFirstScreen';
import { lazyWithRetry } from '../../services/lazyWithRetry';
import type { LayoutCardToolsProps } from './LayoutCardTools';

const LayoutCardTools = lazyWithRetry(() => import('./LayoutCardTools'), 'layout-card-tools', null);
afterFirstScreen().then(LayoutCardTools.preload);

type DashboardGridItemProps = Omit<LayoutCardToolsProps, 'item'> & {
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

/** The card of one module on the grid. */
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
  const look = isLayoutEditing
    ? `hover-area cursor-move ${isDragging ? DRAGGED : isDragOver ? ENTERED : RESTING}`
    : isZen
      ? item.zenVisible
        ? 'z-(--layer-lifted) shadow-popover'
        : 'invisible opacity-0'
      : '';
  // These modules draw outside their card, for example the rings of zen mode, which must not be cut off.
  const isOpen = isZen || id === 'timer' || id === 'breath';
  return (
    <div
      data-dashboard-card={id}
      inert={isMaximized}
      aria-hidden={isMaximized}
      // The code that moves cards loads later. Until then a drag would do nothing.
      draggable={isLayoutEditing && onDragStart !== undefined && !tools.isResizing}
      onDragStart={(event) => {
        // A drag that started inside the module, for example of a task, must not move the card.
        if (event.target === event.currentTarget) onDragStart?.(event, id);
      }}
      onDragEnter={(event) => onDragEnter?.(event, id)}
      onDragOver={(event) => event.preventDefault()}
      onDragEnd={onDragEnd}
      style={{ '--columns': colSpan, '--rows': rowSpan } as CSSProperties}
      className={`relative col-span-2 row-span-(--rows) min-w-0 scroll-mt-6 rounded-card transition-[opacity,visibility,scale,box-shadow] duration-(--motion-enter) ease-enter md:col-span-(--columns) ${look}`}
    >
      <div
        // While the layout is edited, the module can't be used and its keys do nothing.
        inert={isLayoutEditing}
        className={`size-full contain-layout contain-size ${isOpen ? '' : 'overflow-clip rounded-card shadow-card'} ${
          visible ? '' : 'opacity-50 grayscale'
        }`}
      >
        {children}
      </div>
      {isLayoutEditing && <LayoutCardTools item={item} {...tools} />}
    </div>
  );
});

const DRAGGED = 'scale-98 opacity-20 outline-2 outline-muted outline-dashed';
const ENTERED = 'scale-102 ring-2 ring-success';
const RESTING = 'ring-1 ring-line-strong hover:scale-102 hover:ring-2 hover:ring-accent';
