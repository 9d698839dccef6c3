import {
  type ComponentProps,
  type KeyboardEvent,
  type ReactNode,
  type Ref,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import type { ReferenceTarget } from '../../records/reference/referenceLinks';
import { ScrollArea } from '../../ui/ScrollArea';

export type VirtualReferenceListHandle = {
  /** Scrolls to a row and focuses its first button. */
  focusIndex: (index: number) => void;
};

type VirtualReferenceListProps<Candidate> = Omit<ComponentProps<'div'>, 'children' | 'ref'> & {
  items: readonly Candidate[];
  children: (candidate: Candidate, index: number) => ReactNode;
  /** The selected row, while a text field outside of the list has the focus. */
  activeIndex?: number;
  ref?: Ref<VirtualReferenceListHandle>;
};

const ROW_HEIGHT = 44;
const MAX_HEIGHT = 288;
const OVERSCAN = 4;
const PAGE_ROWS = 4;

/** A list that can hold all records of a user, since it renders only the rows near the visible ones. */
export function VirtualReferenceList<Candidate extends ReferenceTarget>({
  items,
  children,
  activeIndex = -1,
  ref,
  className = '',
  ...props
}: VirtualReferenceListProps<Candidate>) {
  const areaRef = useRef<HTMLDivElement>(null);
  const [offset, setOffset] = useState(0);
  const [focusedIndex, setFocusedIndex] = useState(-1);

  const totalHeight = items.length * ROW_HEIGHT;
  const height = Math.min(MAX_HEIGHT, totalHeight);
  const top = Math.min(offset, totalHeight - height);
  const first = Math.floor(top / ROW_HEIGHT) - OVERSCAN;
  const end = Math.ceil((top + height) / ROW_HEIGHT) + OVERSCAN;
  const near = Array.from({ length: end - first }, (_, row) => first + row);
  const rows = [...new Set([...near, activeIndex, focusedIndex])].sort((a, b) => a - b);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another list starts at its top.
  useLayoutEffect(() => {
    areaRef.current?.scrollTo({ top: 0 });
    setOffset(0);
    setFocusedIndex(-1);
  }, [items]);

  useLayoutEffect(() => {
    if (items[activeIndex]) setOffset(scrollToRow(areaRef.current, activeIndex));
  }, [items, activeIndex]);

  // The focused row is rendered only now if it was far away.
  useLayoutEffect(() => {
    const row = areaRef.current?.querySelector(`[data-virtual-index="${focusedIndex}"]`);
    if (row?.contains(document.activeElement)) return;
    row?.querySelector('button')?.focus({ preventScroll: true });
  }, [focusedIndex]);

  const focusIndex = (index: number) => {
    if (!items[index]) return;
    setOffset(scrollToRow(areaRef.current, index));
    setFocusedIndex(index);
  };
  useImperativeHandle(ref, () => ({ focusIndex }));

  const moveFocus = (event: KeyboardEvent, index: number) => {
    const next = {
      ArrowDown: index + 1,
      ArrowUp: index - 1,
      PageDown: index + PAGE_ROWS,
      PageUp: index - PAGE_ROWS,
      Home: 0,
      End: items.length - 1,
    }[event.key];
    if (next === undefined || next < 0) return;
    event.preventDefault();
    focusIndex(Math.min(next, items.length - 1));
  };

  return (
    <ScrollArea
      {...props}
      ref={areaRef}
      data-reference-virtual=""
      className={`max-h-full min-h-0 overscroll-contain ${className}`}
      style={{ height }}
      onScroll={(event) => setOffset(event.currentTarget.scrollTop)}
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it only hears of its buttons' focus. */}
      <div
        className="relative"
        style={{ height: totalHeight }}
        onBlur={({ currentTarget, relatedTarget }) => {
          if (!currentTarget.contains(relatedTarget)) setFocusedIndex(-1);
        }}
      >
        {rows.map((index) => {
          const item = items[index];
          if (!item) return null;
          return (
            // biome-ignore lint/a11y/noStaticElementInteractions: the keys are those of its button.
            <div
              key={`${item.kind}:${item.sourceId}`}
              data-virtual-index={index}
              className="reference-virtual-row absolute inset-x-0"
              style={{ top: index * ROW_HEIGHT, height: ROW_HEIGHT }}
              onFocus={() => setFocusedIndex(index)}
              onKeyDown={(event) => moveFocus(event, index)}
            >
              {children(item, index)}
            </div>
          );
        })}
      </div>
    </ScrollArea>
  );
}

/** Scrolls just far enough to show the whole row. Returns the new scroll position. */
function scrollToRow(area: HTMLElement | null, index: number): number {
  if (!area) return 0;
  const top = index * ROW_HEIGHT;
  area.scrollTop = Math.min(top, Math.max(area.scrollTop, top + ROW_HEIGHT - area.clientHeight));
  return area.scrollTop;
}
