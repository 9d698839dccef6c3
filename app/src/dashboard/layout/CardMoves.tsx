import { useEffectEvent, useLayoutEffect } from 'react';
import type { PlaySound } from '../../services/useSound';
import { swapCards } from './cardOrder';
import { useCardDrag } from './useCardDrag';
import { useCardResize } from './useCardResize';
import type { DashboardLayout } from './useDashboardLayout';

export type Moves = ReturnType<typeof useCardDrag> & ReturnType<typeof useCardResize>;

type CardMovesProps = DashboardLayout & {
  playSound: PlaySound;
  onChange: (moves: Moves) => void;
};

/** Nobody moves cards on the first screen, so this comes in a file of its own. */
export default function CardMoves({ onChange, ...options }: CardMovesProps) {
  const { layout, editLayout, playSound } = options;
  const resize = useCardResize(options);
  const drag = useCardDrag((dragged, over) => {
    if (editLayout(swapCards(layout, dragged, over))) playSound('click');
  });
  const report = useEffectEvent(() => onChange({ ...resize, ...drag }));
  // biome-ignore lint/correctness/useExhaustiveDependencies: only another look of the cards counts.
  useLayoutEffect(() => report(), [resize.isResizing, drag.draggedId, drag.overId]);
  return null;
}
