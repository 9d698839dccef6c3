/*
 * Lays a NetEase player over the page, by default in the lower right corner and after a drag where
 * the user has put it. The place is a stored position whose two nulls stand for the corner; only
 * there does the distance from the lower edge follow the board's bar. A style from
 * useFloatingMediaOverlay takes precedence over both and takes away the drag handle. Closing sets
 * the floating music to null, which makes FloatingPlayers remove the player.
 */
import { XIcon } from 'lucide-react';
import { type PointerEvent, useLayoutEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useStickyState } from '../../hooks/useStickyState';
import { ModuleHeaderButton } from '../../ui/ModuleHeaderButton';
import { Overlay } from '../../ui/Overlay';
import { clamp } from '../../utils/clamp';
import type { FloatingMusic } from '../cardProps';
import { getBoardBarBox } from '../getBoardBarBox';
import type { FloatingPlayersProps } from './FloatingPlayers';
import { isOutOfReach } from './floatingPlace';
import { NetEasePlayer } from './NetEasePlayer';
import { useFloatingMediaOverlay } from './useFloatingMediaOverlay';
import { handleClass, useHandle } from './useHandle';
import { useWindowSize } from './useWindowSize';

const WIDTH = 320;
/**
 * Used only to judge whether the board's bar lies in the player's corner, not to set the height.
 */
const SONG_HEIGHT = 86;
const GAP = 24;
/** At least this much of the player stays inside the window. */
const REST = 50;

export default function FloatingMusicPlayer({
  music,
  setFloatingMusic,
  onMediaPlayStateChange,
  storage,
}: FloatingPlayersProps & { music: FloatingMusic }) {
  const { t } = useTranslation();
  const [position, setPosition] = useStickyState<{ x: number | null; y: number | null }>(
    CORNER,
    'nefo-floating-music-position',
    { storage },
  );
  const { x, y } = position;
  const isPlaced = typeof x === 'number' && typeof y === 'number';
  const bottom = useFreeBottom(isPlaced);

  // With REST at 50, a window 1000 wide lets the left edge go no further than 950, so the handle
  // can still be caught.
  const { hold, handlers } = useHandle((corner) =>
    setPosition({
      x: clamp(corner.x, 0, window.innerWidth - REST),
      y: clamp(corner.y, 0, window.innerHeight - REST),
    }),
  );
  // The drag starts from the box on the screen, because in the corner the stored position is null
  // and has no numbers to start from.
  const press = (event: PointerEvent) => {
    const box = event.currentTarget.parentElement?.getBoundingClientRect();
    if (box) hold(event, box);
  };

  const { ref, style } = useFloatingMediaOverlay('music', WIDTH);

  useWindowSize((size) => isOutOfReach(position, size) && setPosition(CORNER));

  return (
    <Overlay
      ref={ref}
      data-edge-floating-media="music"
      data-over-dialogs=""
      style={
        style ?? { width: WIDTH, ...(isPlaced ? { left: x, top: y } : { right: GAP, bottom }) }
      }
      className="hover-area fixed z-(--layer-player) max-w-[calc(100vw-24px)] overflow-hidden rounded-note border border-line bg-raised text-ink shadow-popover transition-[opacity,translate] duration-(--motion-enter) ease-enter starting:translate-y-6 starting:opacity-0"
    >
      {music.provider === 'netease' && (
        <NetEasePlayer
          id={music.id}
          type={music.type}
          cover={music.cover}
          title={music.title}
          artist={music.artist}
          noStyle
          autoStart
          autoplay={music.autoplay}
          onPlayStateChange={(isPlaying) => onMediaPlayStateChange(music.itemId, isPlaying)}
        />
      )}
      {!style && (
        <div
          {...handlers}
          onPointerDown={press}
          className={`${handleClass} inset-x-0 top-0 h-3 cursor-grab [-webkit-app-region:no-drag] active:cursor-grabbing`}
        />
      )}
      <ModuleHeaderButton
        compact
        tone="inverse"
        title={t('pasteBoard.exitPip')}
        onClick={() => setFloatingMusic(null)}
        className="quiet absolute top-1 left-1"
      >
        <XIcon />
      </ModuleHeaderButton>
    </Overlay>
  );
}

/**
 * How far above the window's lower edge the player lies: above the board's composer if that is in the
 * same corner, so that the user can go on writing.
 */
function useFreeBottom(isPlaced: boolean): number {
  const [bottom, setBottom] = useState(GAP);
  // A layout effect measures before the browser paints, so the player doesn't first appear over
  // the composer and then jump.
  useLayoutEffect(() => {
    if (isPlaced) return;
    const place = () => {
      const { innerWidth, innerHeight } = window;
      const bar = getBoardBarBox();
      const isInCorner =
        bar &&
        bar.right > innerWidth - GAP - WIDTH &&
        bar.bottom > innerHeight - GAP - SONG_HEIGHT &&
        bar.top < innerHeight - GAP;
      // In a window 800 high with the bar's top at 700, the player lies 108 above the lower edge,
      // 8 above the bar.
      setBottom(isInCorner ? innerHeight - bar.top + 8 : GAP);
    };
    place();
    // The large view is added to the body and removed from it.
    const views = new MutationObserver(place);
    // Only direct children of the body are watched, which is enough for the large view and leaves
    // out changes inside the page.
    views.observe(document.body, { childList: true });
    window.addEventListener('resize', place);
    return () => {
      views.disconnect();
      window.removeEventListener('resize', place);
    };
  }, [isPlaced]);
  return bottom;
}

const CORNER = { x: null, y: null };
