/*
 * Loads an audio player's iframe when `useLazyEmbed` allows it, and fits it to its card. The
 * frame's height depends on messages that tell whether a playlist plays, and its zoom on the
 * measured width of the outer element. Both also set that element's minimum height, so the room is
 * kept while no frame is there.
 */
import { useLayoutEffect, useState } from 'react';
import type { AudioEmbed } from '../../records/media/audioEmbeds';
import { EmbedFrameGuard } from './EmbedFrameGuard';
import { useLazyEmbed } from './useLazyEmbed';
import { useStreamMessages } from './useStreamMessages';

/** In a narrower frame the service's player is cut off. */
const LEAST_WIDTH = 280;
/** A playlist that plays gets higher, so that it shows the next pieces. */
const PLAYING_LIST_HEIGHT = 520;

type SpotifyEmbedProps = {
  embed: AudioEmbed;
  reloadToken?: number;
  showInlineRetry?: boolean;
};

export function SpotifyEmbed({ embed, reloadToken, showInlineRetry }: SpotifyEmbedProps) {
  const { ref, shouldLoad } = useLazyEmbed();
  const [zoom, setZoom] = useState(1);
  // Holds the address of the playlist that grew, so another `embed` starts at its own height
  // without a reset.
  const [grownUrl, setGrownUrl] = useState<string>();

  useLayoutEffect(() => {
    const element = ref.current;
    if (!element) return;
    const measure = () => {
      const { clientWidth: width } = element;
      // At a width of 140 the zoom is 140 / 280 = 0.5, so a song of height 86 takes up 43. A width
      // of 0 gives 1, so the zoom is never 0.
      setZoom(width > 0 && width < LEAST_WIDTH ? width / LEAST_WIDTH : 1);
    };
    const size = new ResizeObserver(measure);
    size.observe(element);
    return () => size.disconnect();
  }, [ref]);

  useStreamMessages(ref, ({ type, payload }) => {
    const isPlaying =
      type === 'playback_started' || (type === 'playback_update' && payload.isPaused === false);
    // Nothing clears this on a pause, so the list stays high once it has played.
    if (isPlaying && embed.type === 'playlist') setGrownUrl(embed.url);
  });

  const height = grownUrl === embed.url ? PLAYING_LIST_HEIGHT : embed.height;
  return (
    <div ref={ref} style={{ minHeight: height * zoom }}>
      {shouldLoad && (
        <EmbedFrameGuard reclaimable reloadToken={reloadToken} showInlineRetry={showInlineRetry}>
          <iframe
            src={embed.url}
            title={embed.provider}
            loading="lazy"
            allow="autoplay; clipboard-write; encrypted-media; fullscreen; picture-in-picture"
            style={{ height, zoom }}
            className="block w-full rounded-xl border-0"
          />
        </EmbedFrameGuard>
      )}
    </div>
  );
}
