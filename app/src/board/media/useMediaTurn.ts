import { useEffect, useEffectEvent, useState } from 'react';
import { createToken } from './createToken';
import { useMediaCoordinator } from './MediaCoordinatorProvider';
import { useChange } from './useChange';

type MediaTurnOptions = {
  isPlaying: boolean;
  onPlayStateChange?: (isPlaying: boolean) => void;
  /** Another player has started. */
  onOthersTurn: () => void;
};

/** Names a player, tells when it plays, and lets it and all others take turns. */
export function useMediaTurn({ isPlaying, onPlayStateChange, onOthersTurn }: MediaTurnOptions) {
  const media = useMediaCoordinator();
  const [mediaId] = useState(createToken);
  const { activeMediaId = null, allowConcurrentMedia = false } = media ?? {};

  // What played before this player was there is no reason to stop it.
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
    // A card that goes while it plays does not play when it comes back.
    return () => tell(false);
  }, [isPlaying]);

  return mediaId;
}
