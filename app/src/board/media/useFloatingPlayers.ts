import { useState } from 'react';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import { useStickyState } from '../../hooks/useStickyState';
import type { BoardItemId } from '../../records/card/boardItem';
import type { StorageAreaName } from '../../storage/storedText';
import { idEquals } from '../../utils/taskIdentity';
import type { FloatingVideo } from '../cardProps';
import { useFloatingMusicClaim } from './useFloatingMusicClaim';
import { useVideoProgress } from './useVideoProgress';

export type FloatingPlayersState = ReturnType<typeof useFloatingPlayers>['players'];

/** The floating players of one board. */
export function useFloatingPlayers(isWidgetMode: boolean, previewItemId: BoardItemId | null) {
  // The windows of widgets are small, so the players of each keep a place and a size of their own.
  const storage: StorageAreaName = isWidgetMode ? 'session' : 'local';
  const isPreview = previewItemId !== null;
  const [storedVideo, storeVideo] = useStickyState<FloatingVideo | null>(
    null,
    'nefo-floating-video',
    { storage },
  );
  // A board and several previews can be open at the same time, and all read the same record. The video
  // is shown only by the one in which it was opened.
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
    floatingVideo,
    setFloatingVideo,
    floatingMusic,
    setFloatingMusic,
    setIsPausedVideo,
    videoProgress,
    onVideoProgress,
  };
  return {
    /** For the cards, which open the players. */
    cardProps: shared,
    players: {
      ...shared,
      isPausedVideo,
      storage,
      /**
       * Whether the video was opened here just now. One that is left from an earlier visit, or was
       * opened in another window, doesn't start by itself.
       */
      isOpenedHere: openedVideo?.itemId === floatingVideo?.itemId,
    },
  };
}
