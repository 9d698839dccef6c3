import { type MouseEvent, useEffect, useEffectEvent, useState } from 'react';
import { useTouchDevice } from '../../hooks/useTouchDevice';
import { buildVideoPageUrl, buildVideoPlayerUrl } from '../../records/media/videoLinks';
import { openExternalLink } from '../../services/openExternalLink';
import type { VideoProgress } from '../boardProps';
import { PlayerCover } from './PlayerCover';
import { useChange } from './useChange';
import { useMediaTurn } from './useMediaTurn';
import { getStartTime } from './useVideoProgress';

export type VideoPlayerProps = {
  videoId: string;
  cover?: string;
  title?: string;
  /** Where it begins when it is started: it may change while the cover shows. */
  initialTime?: number | VideoProgress;
  autoplay?: boolean;
  autoStart?: boolean;
  onProgress?: (progress: VideoProgress) => void;
  onPlayStateChange?: (isPlaying: boolean) => void;
  /** Each new value starts the player. */
  startToken?: unknown;
};

type BilibiliPlayerProps = VideoPlayerProps & {
  /** Another player took the turn. */
  onPlaybackInterrupted?: () => void;
  /** Keeps clicks from the title bar, which would leave the board. */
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
  const [startTime, setStartTime] = useState(() => getStartTime(initialTime));
  const [loadedAddress, setLoadedAddress] = useState('');
  const mediaId = useMediaTurn({
    // Nobody sees from outside whether a frame plays.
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
    setLoadedAddress('');
    setStarted(true);
  };
  useChange(startToken, () => startToken !== undefined && !isStarted && start());

  const tellProgress = useEffectEvent((progress: VideoProgress) => onProgress?.(progress));
  useEffect(() => {
    if (isStarted) return followProgress(videoId, mediaId, tellProgress);
  }, [isStarted, videoId, mediaId]);

  const play = (event: MouseEvent) => {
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
        <PlayerCover {...{ cover, title }} isLoading={isStarted} onPlay={play} />
      )}
    </div>
  );
}

/** Only the desktop application can look into the frame. In a browser nobody knows the position. */
function followProgress(
  videoId: string,
  mediaId: string,
  onProgress: (progress: VideoProgress) => void,
): (() => void) | undefined {
  const read = window.desktopBridge?.readBilibiliProgress;
  if (!read) return;
  let isOver = false;
  let isReading = false;
  let last = '';
  const tick = async () => {
    if (isReading) return;
    isReading = true;
    const progress = await Promise.resolve(read(videoId, mediaId)).catch(() => null);
    isReading = false;
    const text = JSON.stringify(progress);
    if (!progress || isOver || text === last) return;
    last = text;
    onProgress(progress);
  };
  void tick();
  const timer = setInterval(tick, 1000);
  return () => {
    isOver = true;
    clearInterval(timer);
  };
}
