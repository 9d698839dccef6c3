/*
 * Draws one button that fills its parent, with the cover image or a gradient behind a round play
 * sign. The click goes to `onPlay`, which decides what starting means. While `isLoading` is set,
 * the sign turns into a spinner and clicks have no effect.
 */
import { LoaderCircleIcon, PlayIcon } from 'lucide-react';
import { type MouseEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';

type PlayerCoverProps = {
  cover?: string;
  title?: string;
  isLoading?: boolean;
  onPlay: (event: MouseEvent) => void;
};

/**
 * Stands in place of a video until it is started, so that nothing is loaded from the video site before.
 */
export function PlayerCover({ cover, title, isLoading = false, onPlay }: PlayerCoverProps) {
  const { t } = useTranslation();
  // The dark background is left out below a loaded cover, since it would show at the rounded corners.
  const [shownCover, setShownCover] = useState<string>();
  // The address of the loaded image is compared, not a mere flag, so a new `cover` brings the
  // gradient back until its own image has loaded. Without a cover, or if its first load fails, the
  // gradient stays.
  const ground = cover && cover === shownCover ? '' : 'bg-linear-to-br from-slate-700 to-slate-950';
  return (
    <button
      type="button"
      aria-label={t(isLoading ? 'common.loading' : 'common.play')}
      aria-disabled={isLoading || undefined}
      onClick={(event) => {
        // Stopped even while loading, so that the click doesn't reach the elements around the
        // button.
        event.stopPropagation();
        // `aria-disabled` only announces the state and doesn't block clicks as `disabled` would,
        // so this check is needed.
        if (!isLoading) onPlay(event);
      }}
      className={`group/cover absolute inset-0 grid size-full place-items-center overflow-hidden outline-offset-[-4px] aria-disabled:cursor-default ${ground}`}
    >
      {cover && (
        <img
          key={cover}
          src={cover}
          alt={title || 'Video Cover'}
          referrerPolicy="no-referrer"
          loading="lazy"
          decoding="async"
          draggable={false}
          onLoad={() => setShownCover(cover)}
          onError={({ currentTarget }) => currentTarget.classList.add('opacity-0')}
          className="absolute inset-0 size-full object-cover"
        />
      )}
      <span className="relative grid size-14 place-items-center rounded-full bg-slate-950/60 text-white backdrop-blur-sm transition-[background-color,scale] group-hover/cover:bg-slate-950/75 motion-safe:group-hover/cover:scale-105">
        {isLoading ? (
          <LoaderCircleIcon
            role="status"
            aria-label={t('common.loading')}
            className="size-6 motion-safe:animate-spin"
          />
        ) : (
          <PlayIcon aria-hidden="true" className="ms-0.5 size-6 fill-current" />
        )}
      </span>
    </button>
  );
}
