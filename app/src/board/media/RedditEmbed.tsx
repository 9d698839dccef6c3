import { useEffect, useRef } from 'react';
import { EMBED_SCRIPTS } from '../../records/media/mediaHosts';
import { createQuotation } from './createQuotation';
import { useLazyEmbed } from './useLazyEmbed';

/** Shows a discussion. `url` is the address that the site allows for embedding. */
export function RedditEmbed({ url }: { url: string }) {
  const { ref, shouldLoad, reserveSpace } = useLazyEmbed();
  const place = useRef<HTMLDivElement>(null);

  useEffect(() => {
    const element = place.current;
    if (!shouldLoad || !element) return;
    // The site's script looks for quotations only once, when it is loaded. So each discussion loads it
    // anew.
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
