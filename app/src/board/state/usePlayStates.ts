import { useState } from 'react';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import type { BoardItemId } from '../../records/card/boardItem';

/**
 * Which cards are playing, as last reported by their players, in the card or in the floating
 * window.
 */
export function usePlayStates() {
  const [playStates, setPlayStates] = useState(NONE);
  const functions = useStableFunctions({
    onMediaPlayStateChange: (id: BoardItemId, isPlaying: boolean) =>
      setPlayStates((known) =>
        known.get(id) === isPlaying ? known : new Map(known).set(id, isPlaying),
      ),
  });
  return { playStates, ...functions };
}

const NONE: ReadonlyMap<BoardItemId, boolean> = new Map();
