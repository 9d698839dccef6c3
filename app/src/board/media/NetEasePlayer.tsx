/*
 * Shows a cover for a piece of music and puts the service's iframe in its place once `isStarted`
 * is set. Clicking the cover sets that state, except on a touch device, where the click opens the
 * music's page instead. When `useMediaTurn` calls back because another player has its turn, the
 * state is cleared and the cover returns. The kind of music decides both the height of the frame
 * and which of the two covers is drawn.
 */
import { type MouseEvent, type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useTouchDevice } from '../../hooks/useTouchDevice';
import { buildMobileMusicPageUrl, buildMusicPlayerUrl } from '../../records/media/musicLinks';
import { openExternalLink } from '../../services/openExternalLink';
import { ListCover, SongCover } from './MusicCover';
import { getMusicArtist, getMusicTitle } from './musicTitle';
import { useMediaTurn } from './useMediaTurn';

type NetEasePlayerProps = {
  id: string | number | null;
  type: string | number;
  cover?: string;
  title?: string;
  artist?: string;
  autoplay?: boolean;
  autoStart?: boolean;
  onPlayStateChange?: (isPlaying: boolean) => void;
  className?: string;
  /** Leaves out the border. */
  noStyle?: boolean;
  children?: ReactNode;
};

/** These kinds of music play several pieces in a row. Their player is higher, since it lists them. */
const LISTS: Partial<Record<number, 'playlist' | 'album' | 'radio'>> = {
  0: 'playlist',
  1: 'album',
  3: 'radio',
};

/** The music service's own player. It is loaded when the user starts it. */
export function NetEasePlayer({
  id,
  type,
  cover,
  title,
  artist,
  autoplay = false,
  autoStart = false,
  onPlayStateChange,
  className = '',
  noStyle = false,
  children,
}: NetEasePlayerProps) {
  const { t } = useTranslation();
  const isTouchDevice = useTouchDevice();
  // The props count only at the first render, so setting `autoStart` later doesn't start the
  // player. On a touch device the cover comes first even if both props are set.
  const [isStarted, setStarted] = useState((autoStart || autoplay) && !isTouchDevice);
  // Separate from `isStarted`, since `autoStart` alone loads the frame without asking it to play
  // by itself. A click on the cover sets both.
  const [isAutoplay, setAutoplay] = useState(autoplay);
  // Nothing here reads the state of the music from the frame, so the player counts as playing for
  // as long as the frame is shown.
  useMediaTurn({
    isPlaying: isStarted,
    onPlayStateChange,
    onOthersTurn: () => setStarted(false),
  });

  // A null id becomes an empty string and ends in the placeholder below. A type such as '1'
  // becomes the number 1, so that it is found in `LISTS`.
  const piece = { id: String(id ?? ''), type: Number(type) };
  if (!piece.id || Number.isNaN(piece.type)) {
    return (
      <div className="rounded-note border border-line-strong border-dashed p-4 text-center text-muted text-note">
        {t('media.player.initializing')}
      </div>
    );
  }

  const list = LISTS[piece.type];
  // The address asks for a player slightly lower than the frame: 480 in 520 for a list, 66 in 86
  // for a song.
  const height = list ? 520 : 86;
  const play = (event: MouseEvent) => {
    if (isTouchDevice) return openExternalLink(event, buildMobileMusicPageUrl(piece));
    event.stopPropagation();
    setAutoplay(true);
    setStarted(true);
  };
  const shown = {
    cover,
    title: getMusicTitle(title || t('media.netease.brand'), artist),
    artist: getMusicArtist(artist),
    onPlay: play,
  };

  const frame = noStyle
    ? ''
    : 'rounded-note border border-line transition-opacity duration-200 starting:opacity-0';
  return (
    <div className={`relative overflow-hidden bg-sunken ${frame} ${className}`}>
      {isStarted ? (
        <div style={{ height }}>
          <iframe
            key={`${piece.type}-${piece.id}`}
            src={buildMusicPlayerUrl(piece, isAutoplay, list ? 480 : 66)}
            title={list ? `NetEase Player ${piece.id}` : shown.title}
            height={height}
            allow="autoplay; encrypted-media; clipboard-write; accelerometer; gyroscope; magnetometer"
            sandbox="allow-forms allow-scripts allow-same-origin allow-popups allow-presentation allow-top-navigation-by-user-activation"
            referrerPolicy="strict-origin-when-cross-origin"
            loading="eager"
            className="block w-full border-0"
          />
        </div>
      ) : list ? (
        <ListCover {...shown} kind={list} />
      ) : (
        <SongCover {...shown} />
      )}
      {children}
    </div>
  );
}
