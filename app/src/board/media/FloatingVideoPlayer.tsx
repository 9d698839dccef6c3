/*
 * Shows a YouTube or Bilibili video in a box over the page that can be dragged, resized and
 * closed. The player reports its play state to follow, which updates the button and tells the
 * board; the button answers through the shared paused flag and a start token. useVideoPlace keeps
 * the width and the position in storage and fits them to the window, while a style from
 * useFloatingMediaOverlay covers the stored place for as long as it lasts. The height is never
 * stored, as it follows from 16:9.
 */
import { ArrowLeftIcon, GripHorizontalIcon, PauseIcon, PlayIcon } from 'lucide-react';
import { type PointerEvent, useContext, useEffect, useEffectEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useStickyState } from '../../hooks/useStickyState';
import { buildVideoCoverUrl } from '../../records/media/videoLinks';
import { PreviewReopenContext } from '../../references/previewContexts';
import { ModuleHeaderButton } from '../../ui/ModuleHeaderButton';
import { Overlay } from '../../ui/Overlay';
import type { FloatingVideo } from '../cardProps';
import { BilibiliPlayer } from './BilibiliPlayer';
import type { FloatingPlayersProps } from './FloatingPlayers';
import {
  clampFloatingPosition,
  getDefaultFloatingPosition,
  getResizedWidth,
  isOutOfReach,
  SMALLEST_WIDTH,
} from './floatingPlace';
import { useMediaCoordinator } from './MediaCoordinatorProvider';
import { useFloatingMediaOverlay } from './useFloatingMediaOverlay';
import { handleClass, useHandle } from './useHandle';
import { getWindowSize, useWindowSize } from './useWindowSize';
import { YouTubePlayer } from './YouTubePlayer';

const FIRST_WIDTH = 384;

export default function FloatingVideoPlayer({
  video,
  setFloatingVideo,
  isOpenedHere,
  isPausedVideo,
  setIsPausedVideo,
  videoProgress,
  onVideoProgress,
  onMediaPlayStateChange,
  storage,
}: FloatingPlayersProps & { video: FloatingVideo }) {
  const { t } = useTranslation();
  const { activeMediaId } = useMediaCoordinator() ?? {};
  const reopenPreview = useContext(PreviewReopenContext);
  const { ref, place, dragHandle, resizeHandle } = useVideoPlace(storage, reopenPreview !== null);
  const [isPlaying, setPlaying] = useState(false);
  // Holds back the button over the video until it has been started once; it stays afterwards, also
  // while paused.
  const [hasStarted, setStarted] = useState(isOpenedHere);
  const [starts, setStarts] = useState(0);

  const close = () => setFloatingVideo(null);
  // Pausing only raises the paused flag. Playing lowers it and also counts starts up, since a new
  // token is what starts a player that isn't running yet.
  const toggle = () => {
    setIsPausedVideo(isPlaying);
    if (!isPlaying) setStarts(starts + 1);
  };
  const follow = (playing: boolean) => {
    setPlaying(playing);
    // The user may have started the video by the controls in the frame itself.
    if (playing) {
      setStarted(true);
      // Otherwise a flag left over from the button would still say paused while the video plays.
      setIsPausedVideo(false);
    }
    onMediaPlayStateChange(video.itemId, playing);
  };
  const player = {
    videoId: video.id,
    initialTime: videoProgress[video.id] ?? 0,
    onProgress: (progress: Parameters<typeof onVideoProgress>[1]) =>
      onVideoProgress(video.id, progress),
    autoStart: isOpenedHere,
    onPlayStateChange: follow,
    startToken: starts,
  };

  // The button is only for YouTube, whose player takes isPaused; BilibiliPlayer has no such prop
  // and leaves pausing to the controls in the frame.
  return (
    <Overlay
      ref={ref}
      data-edge-floating-media="video"
      data-over-dialogs=""
      style={place}
      className="hover-area fixed z-(--layer-video) aspect-video overflow-hidden rounded-note bg-slate-950 shadow-popover transition-[opacity,scale] duration-(--motion-enter) ease-enter starting:scale-95 starting:opacity-0"
    >
      {video.type === 'youtube' && (
        <YouTubePlayer {...player} cover={buildVideoCoverUrl(video.id)} isPaused={isPausedVideo} />
      )}
      {video.type === 'bilibili' && (
        <BilibiliPlayer
          {...player}
          protectHeader={false}
          // If a player in another window has started, this one only returns to its cover.
          onPlaybackInterrupted={() => !activeMediaId?.startsWith('remote:') && close()}
        />
      )}
      {dragHandle && (
        <div
          {...dragHandle}
          className={`${handleClass} inset-x-12 top-0 grid h-8 cursor-grab place-items-center text-white [-webkit-app-region:no-drag] active:cursor-grabbing`}
        >
          <GripHorizontalIcon className="h-4 w-8 rounded-full bg-slate-950/55" />
        </div>
      )}
      <ModuleHeaderButton
        tone="inverse"
        title={t('pasteBoard.actions.backToList')}
        onClick={() => {
          reopenPreview?.();
          close();
        }}
        className="quiet absolute top-2 left-2"
      >
        <ArrowLeftIcon />
      </ModuleHeaderButton>
      {video.type === 'youtube' && hasStarted && (
        <button
          type="button"
          aria-label={t(isPlaying ? 'common.pause' : 'common.play')}
          onClick={toggle}
          className="quiet press absolute inset-0 m-auto grid size-12 place-items-center rounded-full bg-slate-950/60 text-white hover:bg-slate-950/75 [&_svg]:size-5 [&_svg]:fill-current"
        >
          {isPlaying ? <PauseIcon /> : <PlayIcon className="ms-0.5" />}
        </button>
      )}
      <div
        {...resizeHandle}
        className={`${handleClass} right-0 bottom-0 size-6 cursor-nwse-resize after:absolute after:right-1.5 after:bottom-1.5 after:size-2.5 after:rounded-br-md after:border-white after:border-r-2 after:border-b-2`}
      />
    </Overlay>
  );
}

/** The place and the size of the video. It stays as the user left it, but always inside the window. */
function useVideoPlace(storage: FloatingPlayersProps['storage'], isFromPreview: boolean) {
  // With the bridge present, a path ending in edge.html still doesn't count as a desktop window.
  const isDesktopWindow =
    window.desktopBridge !== undefined && !/edge\.html$/.test(window.location.pathname);
  // The video must not cover the title bar of the desktop's window, nor the head of a preview with its
  // close button.
  const hasHeadAbove = isDesktopWindow || isFromPreview;
  const [width, setWidth] = useStickyState(FIRST_WIDTH, 'nefo-floating-video-width', { storage });
  const [position, setPosition] = useStickyState(
    getDefaultFloatingPosition(FIRST_WIDTH, getWindowSize(), isDesktopWindow),
    'nefo-floating-video-position',
    { storage },
  );

  const { ref, style, maximumVideoWidth } = useFloatingMediaOverlay('video', width);
  // The overlay's style comes last so that it wins over the stored position, which stays untouched
  // for later.
  const place = { left: position.x, top: position.y, width, ...style };
  // Taken from the shown place, so that resizing starts at the corner the user sees even under an
  // overlay style.
  const corner = { x: place.left, y: place.top };

  const drag = useHandle((corner) =>
    setPosition(clampFloatingPosition(corner, width, getWindowSize(), hasHeadAbove)),
  );
  const resize = useHandle((pointer) =>
    setWidth(getResizedWidth(pointer, corner, getWindowSize())),
  );
  // When a new maximum arrives, the video takes it as its width. The effect depends on that value
  // alone, so a smaller width chosen afterwards is kept until the maximum changes.
  const fillPlace = useEffectEvent((most: number | null) => most !== null && setWidth(most));
  useEffect(() => void fillPlace(maximumVideoWidth), [maximumVideoWidth]);

  useWindowSize((size) => {
    // The window has the last word, even against SMALLEST_WIDTH: at 360 wide, it cuts a width of
    // 384 to 328, which leaves 32 free.
    const fittingWidth = Math.min(Math.max(width, SMALLEST_WIDTH), size.width - 32);
    const start = isOutOfReach(position, size) ? { x: 16, y: 16 } : position;
    // Clamped with the new width, since the old one would allow for a video of the wrong size.
    const fitting = clampFloatingPosition(start, fittingWidth, size, hasHeadAbove);
    if (fittingWidth !== width) setWidth(fittingWidth);
    if (fitting.x !== position.x || fitting.y !== position.y) setPosition(fitting);
  });

  return {
    ref,
    place,
    /** Under the dock's island the video can't be moved. */
    dragHandle: style === null && {
      ...drag.handlers,
      // The drag can start from the stored position, as the handle exists only while no overlay
      // style covers it.
      onPointerDown: (event: PointerEvent) => drag.hold(event, position),
    },
    resizeHandle: {
      ...resize.handlers,
      // The pointer drags the lower right corner. At 100, 50 with a width of 320 the height is
      // 180, so that corner is at 420, 230.
      onPointerDown: (event: PointerEvent) =>
        resize.hold(event, { x: corner.x + place.width, y: corner.y + (place.width * 9) / 16 }),
    },
  };
}
