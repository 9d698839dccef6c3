import { PlayIcon } from 'lucide-react';
import { type MouseEvent, type ReactNode, useEffect, useEffectEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useTouchDevice } from '../../hooks/useTouchDevice';
import {
  buildMobileMusicPageUrl,
  buildMusicPlayerUrl,
  MUSIC_SERVICE_FAVICON_URL,
} from '../../records/media/musicLinks';
import { openExternalLink } from '../../services/openExternalLink';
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
  /** Without a frame of its own. */
  noStyle?: boolean;
  children?: ReactNode;
};

/** What plays one piece after the other is high enough to show them. */
const LISTS: Partial<Record<number, 'playlist' | 'album' | 'radio'>> = {
  0: 'playlist',
  1: 'album',
  3: 'radio',
};

/** The service's own player, which comes when it is wanted. */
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
  const [isStarted, setStarted] = useState((autoStart || autoplay) && !isTouchDevice);
  const [isAutoplay, setAutoplay] = useState(autoplay);
  const { claimTurn } = useMediaTurn({
    isPlaying: isStarted,
    onPlayStateChange,
    onOthersTurn: () => setStarted(false),
  });
  const claimFirst = useEffectEvent(() => isStarted && claimTurn());
  useEffect(() => void claimFirst(), []);

  const piece = { id: String(id ?? ''), type: Number(type) };
  const brand = t('media.netease.brand');
  if (!piece.id || Number.isNaN(piece.type)) {
    return (
      <div className="rounded-note border border-line-strong border-dashed p-4 text-center text-muted text-note">
        {t('media.player.initializing')}
      </div>
    );
  }

  const list = LISTS[piece.type];
  const shownTitle = getMusicTitle(title || brand, artist);
  const shownArtist = getMusicArtist(artist);
  const height = list ? 520 : 86;
  const play = (event: MouseEvent) => {
    if (isTouchDevice) return openExternalLink(event, buildMobileMusicPageUrl(piece));
    event.stopPropagation();
    setAutoplay(true);
    setStarted(true);
    claimTurn();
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
            title={list ? `NetEase Player ${piece.id}` : shownTitle}
            height={height}
            allow="autoplay; encrypted-media; clipboard-write; accelerometer; gyroscope; magnetometer"
            sandbox="allow-forms allow-scripts allow-same-origin allow-popups allow-presentation allow-top-navigation-by-user-activation"
            referrerPolicy="strict-origin-when-cross-origin"
            loading="eager"
            className="block w-full border-0"
          />
        </div>
      ) : list ? (
        <button
          type="button"
          onClick={play}
          className="group/music relative flex w-full items-center gap-3 p-3 text-start outline-offset-[-4px]"
        >
          <Cover src={cover} className="absolute inset-0 size-full scale-110 opacity-25 blur-xl" />
          <span className="relative size-16 shrink-0 overflow-hidden rounded-xl bg-line-strong">
            <Cover src={cover} className="size-full" />
            <PlayBadge className="quiet" />
          </span>
          <span className="relative min-w-0">
            <span className="line-clamp-2 wrap-anywhere font-semibold text-body">{shownTitle}</span>
            <span className="block truncate text-hint text-muted">
              {shownArtist || t(`media.type.${list}`)}
            </span>
          </span>
        </button>
      ) : (
        <button
          type="button"
          onClick={play}
          className="flex h-21.5 w-full items-center gap-3 px-2.5 text-start outline-offset-[-4px]"
        >
          <span className="relative size-16.5 shrink-0 overflow-hidden rounded-lg bg-line-strong">
            <Cover src={cover} className="size-full" />
            <PlayBadge />
          </span>
          <span className="min-w-0 grow">
            <span className="flex items-center gap-1.5">
              <Cover src={MUSIC_SERVICE_FAVICON_URL} className="size-4 shrink-0 rounded-sm" />
              <span className="truncate text-note">
                <span className="font-semibold">{shownTitle}</span>
                {shownArtist && <span className="text-muted"> - {shownArtist}</span>}
              </span>
            </span>
            <span className="mt-2.5 flex items-center gap-2 text-hint text-muted tabular-nums">
              <span className="h-0.5 grow rounded-full bg-line-strong" />- 00:00
            </span>
          </span>
        </button>
      )}
      {children}
    </div>
  );
}

function PlayBadge({ className = '' }: { className?: string }) {
  return (
    <span
      className={`absolute inset-0 grid place-items-center bg-slate-950/25 text-white ${className}`}
    >
      <span className="grid size-8 place-items-center rounded-full bg-slate-950/60">
        <PlayIcon aria-hidden="true" className="ms-0.5 size-4 fill-current" />
      </span>
    </span>
  );
}

/** One that does not load leaves its ground. */
function Cover({ src, className }: { src?: string; className: string }) {
  const [broken, setBroken] = useState<string>();
  if (!src || src === broken) return null;
  return (
    <img
      src={src}
      alt=""
      referrerPolicy="no-referrer"
      loading="lazy"
      decoding="async"
      draggable={false}
      onError={() => setBroken(src)}
      className={`object-cover ${className}`}
    />
  );
}
