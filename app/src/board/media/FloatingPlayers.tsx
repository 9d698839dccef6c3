import { useContext, useEffect, useId } from 'react';
import { PreviewKeepAliveContext } from '../../references/previewContexts';
import { lazyWithRetry } from '../../services/lazyWithRetry';
import { Boundary } from '../../ui/Boundary';
import type { BoardCardProps } from '../cardProps';
import type { FloatingPlayersState } from './useFloatingPlayers';

export type FloatingPlayersProps = FloatingPlayersState &
  Pick<BoardCardProps, 'onMediaPlayStateChange'>;

/**
 * The players that lie over the page and over everything that opens on it. If the code of one doesn't
 * load, for example without a connection, the board stays as it is, and the card offers to end the
 * floating player.
 */
export function FloatingPlayers(props: FloatingPlayersProps) {
  const { floatingVideo: video, floatingMusic: music } = props;
  useKeepPreview('video', video !== null);
  useKeepPreview('music', music !== null);
  return (
    <>
      {video && (
        <Boundary key={`${video.type} ${video.id} ${video.itemId}`}>
          <FloatingVideoPlayer {...props} video={video} />
        </Boundary>
      )}
      {music && (
        <Boundary key={`${music.id} ${music.type} ${music.itemId}`}>
          <FloatingMusicPlayer {...props} music={music} />
        </Boundary>
      )}
    </>
  );
}

/** Keeps a closed preview on the page, invisibly, while a player that was opened in it goes on. */
function useKeepPreview(kind: string, isOpen: boolean) {
  const keep = useContext(PreviewKeepAliveContext);
  const key = `${kind}:${useId()}`;
  useEffect(() => {
    if (!isOpen) return;
    keep?.(key, true);
    return () => keep?.(key, false);
  }, [keep, key, isOpen]);
}

const FloatingVideoPlayer = lazyWithRetry(
  () => import('./FloatingVideoPlayer'),
  'floating-video',
  null,
);
const FloatingMusicPlayer = lazyWithRetry(
  () => import('./FloatingMusicPlayer'),
  'floating-music',
  null,
);
