/*
 * Shows a cover and puts Bilibili's player in a frame in its place once the video is started by a
 * click, by a new start token or on mounting. The frame's address is built from the start time
 * fixed at that moment, and while it is empty there is no frame. When another player takes its
 * turn, this one drops the frame and returns to the cover. While it is started, the progress is
 * polled through the desktop bridge, if there is one.
 */
import { type MouseEvent, useEffect, useEffectEvent, useState } from 'react';
import { useTouchDevice } from '../../hooks/useTouchDevice';
import { buildVideoPageUrl, buildVideoPlayerUrl } from '../../records/media/videoLinks';
import { openExternalLink } from '../../services/openExternalLink';
import type { VideoProgress } from '../cardProps';
import { PlayerCover } from './PlayerCover';
import { useChange } from './useChange';
import { useMediaTurn } from './useMediaTurn';
import { getStartTime } from './useVideoProgress';

export type VideoPlayerProps = {
  videoId: string;
  cover?: string;
  title?: string;
  /** The position at which the video starts. It is read only when the user starts the video. */
  initialTime?: number | VideoProgress;
  autoplay?: boolean;
  autoStart?: boolean;
  onProgress?: (progress: VideoProgress) => void;
  onPlayStateChange?: (isPlaying: boolean) => void;
  /** A new value starts the player. */
  startToken?: unknown;
};

type BilibiliPlayerProps = VideoPlayerProps & {
  /** Called when this player stops because another one has started. */
  onPlaybackInterrupted?: () => void;
  /** Covers the player's title bar, whose links would lead away from the board. */
  protectHeader?: boolean;
};

export function BilibiliPlayer({
  videoId,
  cover,
  title,
  initialTime = 0,
  autoplay = false,
  autoStart = false,
  onProgress,
  onPlayStateChange,
  onPlaybackInterrupted,
  startToken,
  protectHeader = true,
}: BilibiliPlayerProps) {
  const isTouchDevice = useTouchDevice();
  const [isStarted, setStarted] = useState(autoStart || autoplay);
  // Kept in state, not read from the prop on each render: the address is built from it, and
  // progress fed back into initialTime would otherwise reload the frame while it plays.
  const [startTime, setStartTime] = useState(() => getStartTime(initialTime));
  const [loadedAddress, setLoadedAddress] = useState('');
  const mediaId = useMediaTurn({
    // The page can't see whether the frame really plays, so a started video counts as playing.
    isPlaying: isStarted,
    onPlayStateChange,
    onOthersTurn() {
      if (!isStarted) return;
      onPlaybackInterrupted?.();
      setStarted(false);
    },
  });
  const address = isStarted ? buildVideoPlayerUrl(videoId, startTime, true, mediaId) : '';

  const start = () => {
    setStartTime(getStartTime(initialTime));
    // Without this, a second start from the same position would have the same address, count as
    // loaded already and lose the cover before the new frame is there.
    setLoadedAddress('');
    setStarted(true);
  };
  useChange(startToken, () => startToken !== undefined && !isStarted && start());

  const tellProgress = useEffectEvent((progress: VideoProgress) => onProgress?.(progress));
  useEffect(() => {
    if (isStarted) return followProgress(videoId, mediaId, tellProgress);
  }, [isStarted, videoId, mediaId]);

  const play = (event: MouseEvent) => {
    // Only the click on the cover leads to the video's own page on touch devices; autoStart and a
    // start token still open the frame here.
    if (isTouchDevice)
      openExternalLink(event, buildVideoPageUrl({ type: 'bilibili', id: videoId }));
    else start();
  };

  return (
    <div className={`relative size-full overflow-hidden ${isStarted ? 'bg-slate-950' : ''}`}>
      {address && (
        <iframe
          key={address}
          src={address}
          title="Bilibili Player"
          scrolling="no"
          allow="autoplay; fullscreen"
          allowFullScreen
          loading="eager"
          referrerPolicy="no-referrer"
          onLoad={() => setLoadedAddress(address)}
          className="absolute inset-0 size-full border-0"
        />
      )}
      {address && protectHeader && <div className="absolute inset-x-0 top-0 h-14" />}
      {(!address || loadedAddress !== address) && (
        <PlayerCover cover={cover} title={title} isLoading={isStarted} onPlay={play} />
      )}
    </div>
  );
}

/** Reports the position every second. Only the desktop application can read it out of the frame. */
function followProgress(
  videoId: string,
  mediaId: string,
  onProgress: (progress: VideoProgress) => void,
): (() => void) | undefined {
  const read = window.desktopBridge?.readBilibiliProgress;
  if (!read) return;
  let isOver = false;
  // A read that takes longer than a second makes the next ticks pass instead of starting further
  // reads.
  let isReading = false;
  let last = '';
  const tick = async () => {
    if (isReading) return;
    isReading = true;
    const progress = await Promise.resolve(read(videoId, mediaId)).catch(() => null);
    isReading = false;
    // The text is compared because each read may give a new object; a paused video at the same
    // position is thus reported once.
    const text = JSON.stringify(progress);
    if (!progress || isOver || text === last) return;
    last = text;
    onProgress(progress);
  };
  void tick();
  const timer = setInterval(tick, 1000);
  return () => {
    // Keeps a read still under way from reporting after the player has stopped or changed its
    // video.
    isOver = true;
    clearInterval(timer);
  };
}
