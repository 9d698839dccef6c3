import { useContext, useEffect, useId } from 'react';
import { PreviewKeepAliveContext } from '../../references/previewContexts';
import { lazyWithRetry } from '../../services/lazyWithRetry';
import { Boundary } from '../../ui/Boundary';
import type { BoardCardProps } from '../boardProps';
import type { FloatingPlayersState } from './useFloatingPlayers';

export type FloatingPlayersProps = FloatingPlayersState &
  Pick<BoardCardProps, 'onMediaPlayStateChange'>;

/**
 * They lie over the page and everything that opens on it. One that does not arrive, as without a
 * connection, leaves the board as it is, and its card offers to take it back.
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

/** A preview whose card plays on goes out of sight, but stays on the page. */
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
