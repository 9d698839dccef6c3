import type { CSSProperties } from 'react';
import { clamp } from '../../utils/clamp';
import type { Mention } from './mention';

const GAP = 6;
const MARGIN = 12;
const ROOM_WANTED = 260;

/**
 * Places the popup below the caret, or above it if the window or the on-screen keyboard leaves too
 * little room.
 */
export function placePopup({ anchor, viewportBottom }: Mention): CSSProperties {
  const width = Math.min(360, innerWidth - 2 * MARGIN);
  const below = viewportBottom - anchor.bottom;
  const isAbove = below < ROOM_WANTED && anchor.top > below;
  return {
    width,
    left: clamp(anchor.left, MARGIN, innerWidth - width - MARGIN),
    maxHeight: clamp((isAbove ? anchor.top : below) - MARGIN, 80, 340),
    ...(isAbove ? { bottom: innerHeight - anchor.top + GAP } : { top: anchor.bottom + GAP }),
  };
}
