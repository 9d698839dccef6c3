import { lazyWithRetry } from '../../services/lazyWithRetry';
import type { BoardCardProps } from '../boardProps';
import type { FloatingPlayersState } from './useFloatingPlayers';

export type FloatingPlayersProps = FloatingPlayersState &
  Pick<BoardCardProps, 'onMediaPlayStateChange'>;

/** They lie over the page and everything that opens on it, and go on whatever happens below. */
export function FloatingPlayers(props: FloatingPlayersProps) {
  const { floatingVideo: video, floatingMusic: music } = props;
  return (
    <>
      {video && (
        <FloatingVideoPlayer
          key={`${video.type} ${video.id} ${video.itemId}`}
          {...props}
          video={video}
        />
      )}
      {music && (
        <FloatingMusicPlayer
          key={`${music.id} ${music.type} ${music.itemId}`}
          {...props}
          music={music}
        />
      )}
    </>
  );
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
