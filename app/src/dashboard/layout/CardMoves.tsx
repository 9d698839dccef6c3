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

/** Moves and resizes cards. In a file of its own, which loads after the first screen. */
export default function CardMoves({ onChange, ...options }: CardMovesProps) {
  const { layout, editLayout, playSound } = options;
  const resize = useCardResize(options);
  const drag = useCardDrag((dragged, over) => {
    if (editLayout(swapCards(layout, dragged, over))) playSound('click');
  });
  const report = useEffectEvent(() => onChange({ ...resize, ...drag }));
  // biome-ignore lint/correctness/useExhaustiveDependencies: only changes that the cards show are reported.
  useLayoutEffect(() => report(), [resize.isResizing, drag.draggedId, drag.overId]);
  return null;
}
