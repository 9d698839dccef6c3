import { useEffect, useRef } from 'react';
import { EMBED_SCRIPTS } from '../../records/media/mediaHosts';
import { createQuotation } from './createQuotation';
import { useLazyEmbed } from './useLazyEmbed';

/** A discussion, by its one address that can be embedded. */
export function RedditEmbed({ url }: { url: string }) {
  const { ref, shouldLoad, reserveSpace } = useLazyEmbed();
  const place = useRef<HTMLDivElement>(null);

  useEffect(() => {
    const element = place.current;
    if (!shouldLoad || !element) return;
    // The script looks for quotations only once, so each discussion brings its own.
    const script = document.createElement('script');
    script.src = EMBED_SCRIPTS.reddit;
    script.async = true;
    element.replaceChildren(createQuotation('reddit-embed-bq', url, 'Reddit'), script);
    return () => element.replaceChildren();
  }, [url, shouldLoad]);

  return (
    <div ref={ref} className={reserveSpace ? 'min-h-60' : ''}>
      <div ref={place} />
    </div>
  );
}
