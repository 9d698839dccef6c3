/*
 * Shows a cover until the video is started, then opens a YouTube player in an element that React
 * leaves empty. `isStarted` decides whether a player exists, and `isPlaying` follows what the
 * player reports. Pausing, resuming and changing the speed go straight to the open player through
 * a ref, without opening it anew. Closing it, because of a new video or a long time out of sight,
 * resets the speed, the fault and the play state.
 */
import { ExternalLinkIcon } from 'lucide-react';
import { type MouseEvent, useEffect, useEffectEvent, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useTouchDevice } from '../../hooks/useTouchDevice';
import { buildVideoPageUrl } from '../../records/media/videoLinks';
import { openExternalLink } from '../../services/openExternalLink';
import { Chip } from '../../ui/Chip';
import type { VideoProgress } from '../cardProps';
import type { VideoPlayerProps } from './BilibiliPlayer';
import { type OpenPlayer, openYouTubePlayer } from './openYouTubePlayer';
import { PlayerCover } from './PlayerCover';
import { useChange } from './useChange';
import { useMediaTurn } from './useMediaTurn';
import { useUnloadAway } from './useUnloadAway';
import { getStartTime } from './useVideoProgress';

const RATES = [0.5, 1, 1.25, 1.5, 2];

type YouTubePlayerProps = VideoPlayerProps & { isPaused?: boolean };

export function YouTubePlayer({
  videoId,
  cover,
  title,
  initialTime = 0,
  onProgress,
  autoplay = false,
  autoStart = false,
  isPaused = false,
  onPlayStateChange,
  startToken,
}: YouTubePlayerProps) {
  const { t } = useTranslation();
  const isTouchDevice = useTouchDevice();
  const root = useRef<HTMLDivElement>(null);
  const place = useRef<HTMLDivElement>(null);
  const player = useRef<OpenPlayer>(null);
  const [isStarted, setStarted] = useState(autoStart || autoplay);
  const [isPlaying, setPlaying] = useState(false);
  const [rate, setRate] = useState(1);
  // Compared with null below, so even a fault of 0 would be shown.
  const [fault, setFault] = useState<number | string | null>(null);

  useMediaTurn({
    isPlaying,
    onPlayStateChange,
    onOthersTurn() {
      player.current?.setPaused(true);
      // Set at once, without waiting for the player to report the pause.
      setPlaying(false);
    },
  });
  useChange(isPaused, () => player.current?.setPaused(isPaused));
  useChange(startToken, () => {
    // A token that is taken away is no request to start.
    if (startToken === undefined) return;
    setStarted(true);
    // Needed for a player that is already open, since setting `isStarted` again changes nothing.
    // One that is not open yet gets `isPaused` when it opens.
    if (!isPaused) player.current?.setPaused(false);
  });

  // As an effect event it reads the latest props without being a dependency. A new `initialTime`
  // or `isPaused` therefore doesn't close and reopen the player.
  const open = useEffectEvent((element: HTMLElement, id: string) =>
    openYouTubePlayer(element, {
      videoId: id,
      startTime: getStartTime(initialTime),
      isPaused,
      onPlayStateChange: setPlaying,
      onProgress: tellProgress,
      onError: setFault,
    }),
  );
  const tellProgress = useEffectEvent((progress: VideoProgress) => onProgress?.(progress));
  useEffect(() => {
    if (!isStarted || !place.current) return;
    const opened = open(place.current, videoId);
    player.current = opened;
    // This also runs when `videoId` changes, so the next video begins at speed 1 and without the
    // fault of the last one.
    return () => {
      opened.close();
      setPlaying(false);
      setRate(1);
      setFault(null);
    };
  }, [isStarted, videoId]);

  // A paused video is closed while it is far out of sight. Its position is stored, so it goes on from
  // there.
  useUnloadAway(root, isStarted && !isPlaying, () => setStarted(false), isStarted);

  const openPage = (event: MouseEvent) =>
    openExternalLink(event, buildVideoPageUrl({ type: 'youtube', id: videoId }));
  const play = (event: MouseEvent) => {
    if (isTouchDevice) return openPage(event);
    setStarted(true);
    // Set before the player reports anything, so the video takes its media turn right away and
    // doesn't count as paused while it opens.
    setPlaying(true);
  };
  const changeRate = (event: MouseEvent) => {
    event.stopPropagation();
    // Goes round the list: 1 is followed by 1.25, and 2, at index 4, by index 5 % 5 = 0, which is
    // 0.5.
    const next = RATES[(RATES.indexOf(rate) + 1) % RATES.length] ?? 1;
    setRate(next);
    player.current?.setRate(next);
  };

  return (
    <div
      ref={root}
      className={`hover-area relative size-full min-h-50 overflow-hidden in-data-edge-floating-media:min-h-0 ${isStarted ? 'bg-slate-950' : ''}`}
    >
      {!isStarted && <PlayerCover cover={cover} title={title} onPlay={play} />}
      <div ref={place} className="absolute inset-0 *:block *:size-full empty:hidden" />
      {isStarted && fault === null && (
        <button
          type="button"
          title={t('media.player.playbackSpeed')}
          onClick={changeRate}
          className="quiet press absolute top-2 right-2 h-7 rounded-full bg-slate-950/60 px-2.5 font-semibold text-hint text-white tabular-nums backdrop-blur-sm hover:bg-slate-950/80"
        >
          {rate}x
        </button>
      )}
      {fault !== null && (
        <div
          role="alert"
          className="absolute inset-0 flex flex-col items-center justify-center gap-3 p-4 text-center text-note text-white"
        >
          <p>{t('media.player.cantPlay', { error: fault })}</p>
          <Chip onClick={openPage}>
            <ExternalLinkIcon />
            {t('media.player.openInBrowser')}
          </Chip>
        </div>
      )}
    </div>
  );
}
