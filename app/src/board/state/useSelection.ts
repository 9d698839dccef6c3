import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import type { BoardItem, BoardItemId } from '../../records/card/boardItem';

export type Selection = ReturnType<typeof useSelection>;

/**
 * The selected cards, in the order in which they were selected. The selection ends when another
 * part of the archive is shown or the large view is closed.
 */
export function useSelection(
  items: readonly BoardItem[],
  view: { archivedPartition: string | null; isFullscreen: boolean },
) {
  const [isSelectMode, setIsSelectMode] = useState(false);
  const [chosen, select] = useState(NONE);

  // Another window may have deleted some of the selected cards.
  const selectedItems = useMemo(() => {
    if (!chosen.size) return NONE;
    const here = new Set(items.map(({ id }) => id));
    return new Set([...chosen].filter((id) => here.has(id)));
  }, [chosen, items]);

  const onExitSelectMode = () => {
    setIsSelectMode(false);
    select(NONE);
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: another part of the archive holds other cards.
  useEffect(() => select(NONE), [view.archivedPartition]);
  const end = useEffectEvent(onExitSelectMode);
  useEffect(() => {
    if (!view.isFullscreen) end();
  }, [view.isFullscreen]);

  const functions = useStableFunctions({
    select: (ids: Iterable<BoardItemId>) => select(new Set(ids)),
    onToggleSelect: (id: BoardItemId) =>
      select((ids) => (ids.has(id) ? without(ids, id) : new Set([...ids, id]))),
    deselect: (id: BoardItemId) => select((ids) => (ids.has(id) ? without(ids, id) : ids)),
    onExitSelectMode,
  });
  return { isSelectMode, setIsSelectMode, selectedItems, ...functions };
}

const NONE: ReadonlySet<BoardItemId> = new Set();

const without = (ids: ReadonlySet<BoardItemId>, id: BoardItemId) =>
  new Set([...ids].filter((other) => other !== id));
