import { useEffect, useEffectEvent, useState } from 'react';
import { createRandomId } from './createRandomId';
import { useMediaCoordinator } from './MediaCoordinatorProvider';
import { useChange } from './useChange';

type MediaTurnOptions = {
  isPlaying: boolean;
  onPlayStateChange?: (isPlaying: boolean) => void;
  /** Called when another player has started. */
  onOthersTurn: () => void;
};

/** Gives a player an id, reports when it plays, and lets it and all others play in turn. */
export function useMediaTurn({ isPlaying, onPlayStateChange, onOthersTurn }: MediaTurnOptions) {
  const media = useMediaCoordinator();
  const [mediaId] = useState(createRandomId);
  const { activeMediaId = null, allowConcurrentMedia = false } = media ?? {};

  // Only players that start from now on stop this one, not one that played before it was mounted.
  useChange(`${activeMediaId} ${allowConcurrentMedia}`, () => {
    if (!allowConcurrentMedia && activeMediaId && activeMediaId !== mediaId) onOthersTurn();
  });

  const tell = useEffectEvent((playing: boolean) => {
    onPlayStateChange?.(playing);
    if (playing) media?.playMedia(mediaId);
  });
  useEffect(() => {
    if (!isPlaying) return;
    tell(true);
    // A card that is removed while it plays is not playing when it comes back.
    return () => tell(false);
  }, [isPlaying]);

  return mediaId;
}
