import { XIcon } from 'lucide-react';
import type { PointerEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { useStickyState } from '../../hooks/useStickyState';
import { ModuleHeaderButton } from '../../ui/ModuleHeaderButton';
import { Overlay } from '../../ui/Overlay';
import type { FloatingMusic } from '../boardProps';
import type { FloatingPlayersProps } from './FloatingPlayers';
import { isOutOfReach } from './floatingPlace';
import { NetEasePlayer } from './NetEasePlayer';
import { handleClass, useHandle } from './useHandle';
import { useWindowSize } from './useWindowSize';

const WIDTH = 320;
/** Of the player, that much stays in the window at least. */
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

  const { hold, handlers } = useHandle((corner) =>
    setPosition({
      x: Math.min(Math.max(corner.x, 0), window.innerWidth - REST),
      y: Math.min(Math.max(corner.y, 0), window.innerHeight - REST),
    }),
  );
  const press = (event: PointerEvent) => {
    const box = event.currentTarget.parentElement?.getBoundingClientRect();
    if (box) hold(event, box);
  };

  useWindowSize((size) => isOutOfReach(position, size) && setPosition(CORNER));

  return (
    <Overlay
      data-edge-floating-media="music"
      data-over-dialogs=""
      style={{ width: WIDTH, ...(isPlaced ? { left: x, top: y } : { right: 24, bottom: 24 }) }}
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
      <div
        {...handlers}
        onPointerDown={press}
        className={`${handleClass} inset-x-0 top-0 h-3 cursor-grab [-webkit-app-region:no-drag] active:cursor-grabbing`}
      />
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

const CORNER = { x: null, y: null };
