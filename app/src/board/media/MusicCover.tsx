/*
 * Draws the buttons that stand for a music player before it runs: a flat row for a song and a
 * higher block for a list. Both hand the click to onPlay and start nothing themselves. They share
 * Picture, which leaves out missing or broken images, and PlayBadge, which lays the play sign over
 * the cover.
 */
import { PlayIcon } from 'lucide-react';
import { type MouseEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { MUSIC_SERVICE_FAVICON_URL } from '../../records/media/musicLinks';

type MusicCoverProps = {
  cover?: string;
  title: string;
  artist: string;
  onPlay: (event: MouseEvent) => void;
};

/** Stands in place of a song's player until it is started, and has its size. */
export function SongCover({ cover, title, artist, onPlay }: MusicCoverProps) {
  // The height h-21.5 is 86 pixels at a root font size of 16, the same as SONG_HEIGHT in
  // FloatingMusicPlayer. The line and the time are fixed decoration, not the song's real length.
  return (
    <button
      type="button"
      onClick={onPlay}
      className="flex h-21.5 w-full items-center gap-3 px-2.5 text-start outline-offset-[-4px]"
    >
      <span className="relative size-16.5 shrink-0 overflow-hidden rounded-lg bg-line-strong">
        <Picture src={cover} className="size-full" />
        <PlayBadge />
      </span>
      <span className="min-w-0 grow">
        <span className="flex items-center gap-1.5">
          <Picture src={MUSIC_SERVICE_FAVICON_URL} className="size-4 shrink-0 rounded-sm" />
          <span className="truncate text-note">
            <span className="font-semibold">{title}</span>
            {artist && <span className="text-muted"> - {artist}</span>}
          </span>
        </span>
        <span className="mt-2.5 flex items-center gap-2 text-hint text-muted tabular-nums">
          <span className="h-0.5 grow rounded-full bg-line-strong" />- 00:00
        </span>
      </span>
    </button>
  );
}

type ListCoverProps = MusicCoverProps & { kind: 'playlist' | 'album' | 'radio' };

/** Stands in place of the higher player of a playlist, album or radio programme until it is started. */
export function ListCover({ cover, title, artist, kind, onPlay }: ListCoverProps) {
  const { t } = useTranslation();
  // The cover is drawn twice, once blurred behind everything. The other parts are relative so that
  // they lie above that absolute picture. Without an artist, the kind is named instead, for an
  // album by media.type.album.
  return (
    <button
      type="button"
      onClick={onPlay}
      className="relative flex w-full items-center gap-3 p-3 text-start outline-offset-[-4px]"
    >
      <Picture src={cover} className="absolute inset-0 size-full scale-110 opacity-25 blur-xl" />
      <span className="relative size-16 shrink-0 overflow-hidden rounded-xl bg-line-strong">
        <Picture src={cover} className="size-full" />
        <PlayBadge className="quiet" />
      </span>
      <span className="relative min-w-0">
        <span className="line-clamp-2 wrap-anywhere font-semibold text-body">{title}</span>
        <span className="block truncate text-hint text-muted">
          {artist || t(`media.type.${kind}`)}
        </span>
      </span>
    </button>
  );
}

/**
 * Fills its nearest positioned ancestor, so the element around it must be relative, as it is in
 * both covers.
 */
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

/** A picture that doesn't load is left out, and the colour behind it shows. */
function Picture({ src, className }: { src?: string; className: string }) {
  // Holds the address that failed, not a yes or no, so a button that gets another cover tries that
  // one at once.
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
