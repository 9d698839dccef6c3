import { useState } from 'react';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import { useStickyState } from '../../hooks/useStickyState';
import type { BoardItemId } from '../../records/card/boardItem';
import { idEquals } from '../../utils/taskIdentity';
import type { FloatingVideo } from '../boardProps';
import { useFloatingMusicClaim } from './useFloatingMusicClaim';
import { useVideoProgress } from './useVideoProgress';

export type FloatingPlayersState = ReturnType<typeof useFloatingPlayers>['players'];

/** What plays over the page for the cards of one board. */
export function useFloatingPlayers(isWidgetMode: boolean, previewItemId: BoardItemId | null) {
  // The windows of widgets are small: what floats in one stays there.
  const storage = isWidgetMode ? 'session' : 'local';
  const isPreview = previewItemId !== null;
  const [storedVideo, storeVideo] = useStickyState<FloatingVideo | null>(
    null,
    'nefo-floating-video',
    { storage },
  );
  // Previews may lie over each other and over a board. All read the same record, and the video plays
  // in the one that it came out of.
  const isOurs = isPreview
    ? storedVideo?.isFromPreview && idEquals(storedVideo.itemId, previewItemId)
    : !storedVideo?.isFromPreview;
  const floatingVideo = isOurs ? storedVideo : null;
  const [floatingMusic, setFloatingMusic] = useFloatingMusicClaim();
  const [isPausedVideo, setIsPausedVideo] = useState(false);
  const [openedVideo, setOpenedVideo] = useState<FloatingVideo | null>(null);
  const [videoProgress, onVideoProgress] = useVideoProgress();
  const { setFloatingVideo } = useStableFunctions({
    setFloatingVideo(video: FloatingVideo | null) {
      setOpenedVideo(video);
      storeVideo(video && isPreview ? { ...video, isFromPreview: true } : video);
    },
  });

  const shared = {
    ...{ floatingVideo, setFloatingVideo, floatingMusic, setFloatingMusic },
    ...{ setIsPausedVideo, videoProgress, onVideoProgress },
  };
  return {
    /** For the cards, which open them and give them room. */
    cardProps: shared,
    players: {
      ...({ ...shared, isPausedVideo, storage } as const),
      /** A video that was left from an earlier visit, or opened in another window, waits for a press. */
      isOpenedHere: openedVideo?.itemId === floatingVideo?.itemId,
    },
  };
}
