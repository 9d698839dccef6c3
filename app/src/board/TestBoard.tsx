/*
 * Helpers that mount the board in a box of fixed height and fill or read the stored text behind
 * it. Call `storeBoard` before rendering if the board is to start with those cards.
 */
import { useState } from 'react';
import { DEFAULT_SHORTCUTS } from '../records/appShortcuts';
import type { BoardItem } from '../records/card/boardItem';
import type { PlaySound } from '../services/useSound';
import { readText, writeText } from '../storage/storedText';
import PasteBoard from './PasteBoard';
import type { PasteBoardProps } from './useBoard';

const playSound = (() => undefined) as unknown as PlaySound;

/** The board, in a place that lets it fill the window as the dashboard does. */
export function TestBoard({ isFullscreen = false, ...props }: Partial<PasteBoardProps>) {
  // `isFullscreen` gives only the starting value. A caller's own `onToggleFullscreen` replaces
  // `setLarge` through the spread, and the size then stays as it began.
  const [isLarge, setLarge] = useState(isFullscreen);
  return (
    <div style={{ height: 600 }}>
      <PasteBoard
        playSound={playSound}
        shortcuts={DEFAULT_SHORTCUTS}
        isFullscreen={isLarge}
        onToggleFullscreen={setLarge}
        {...props}
      />
    </div>
  );
}

/** Cards in the order in which the board shows them, "Card 1" first. */
export function createCards(count: number, more: Partial<BoardItem> = {}): BoardItem[] {
  // Each card is a minute older than the one before, so "Card 3" is two minutes older than "Card
  // 1". `more` is spread last and applies to every card: an `id` in it would be shared by all.
  return Array.from({ length: count }, (_, index) => ({
    id: index + 1,
    type: 'text',
    content: `Card ${index + 1}`,
    createdAt: new Date(Date.now() - index * 60_000).toISOString(),
    ...more,
  }));
}

type StoredBoard = { cards?: readonly BoardItem[]; tabs?: string[]; columns?: number };

export function storeBoard({ cards = createCards(5), tabs = [], columns = 1 }: StoredBoard) {
  writeText('nefo-pasteboard', JSON.stringify(cards));
  writeText('nefo-pasteboard-tabs', JSON.stringify({ tabs, updatedAt: 1 }));
  writeText('nefo-pasteboard-columns-main', String(columns));
}

/**
 * Gives an empty list when nothing is stored; malformed JSON throws.
 */
export const readCards = (): BoardItem[] => JSON.parse(readText('nefo-pasteboard') ?? '[]');
