/*
 * Puts a quotation into an empty element and lets the site's script turn it into the post. React
 * renders no children into that element, so the effect can fill and empty it freely. A second
 * effect measures both the card and the post, and stores the scale and the resulting height.
 */
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { EMBED_SCRIPTS } from '../../records/media/mediaHosts';
import { createQuotation } from './createQuotation';
import { loadScript } from './loadScript';
import { useLazyEmbed } from './useLazyEmbed';

/** Posts are laid out at this width, and scaled down in narrower cards. */
const WIDTH = 400;

declare global {
  interface Window {
    /** Defined by the threads site's script. */
    instgrm?: { Embeds?: { process?: () => void } };
  }
}

/** Shows a post of the threads site. `url` is its address for embedding. */
export function ThreadsEmbed({ url }: { url: string }) {
  const { ref, shouldLoad, reserveSpace } = useLazyEmbed();
  const place = useRef<HTMLDivElement>(null);
  const [size, setSize] = useState({ scale: 1, height: 0 });

  useEffect(() => {
    const element = place.current;
    if (!shouldLoad || !element) return;
    // The quotation needs the post's own address, so '/post/a/embed' becomes '/post/a'.
    const post = url.replace(/\/embed$/, '');
    const quotation = createQuotation('text-post-media', post, 'Threads');
    quotation.dataset.textPostPermalink = post;
    quotation.dataset.textPostVersion = '0';
    element.replaceChildren(quotation);
    const process = () => window.instgrm?.Embeds?.process?.();
    const script = loadScript(EMBED_SCRIPTS.threads);
    script.addEventListener('load', process);
    // A script that has already loaded fires no further load event, so the quotation is also
    // processed at once. Before the script has defined its object, this call does nothing.
    process();
    return () => {
      script.removeEventListener('load', process);
      element.replaceChildren();
    };
  }, [url, shouldLoad]);

  useLayoutEffect(() => {
    const [outer, inner] = [ref.current, place.current];
    if (!outer || !inner) return;
    const measure = () => {
      // A card 300 wide gives 300 / 400 = 0.75. A width of 0 would give 0, which `|| 1` turns into
      // full size.
      const scale = Math.min(1, outer.clientWidth / WIDTH) || 1;
      // `offsetHeight` ignores the CSS scale, so the outer element would keep the full height
      // without this product.
      setSize({ scale, height: inner.offsetHeight * scale });
    };
    const sizes = new ResizeObserver(measure);
    sizes.observe(outer);
    // The post changes its height when the script draws it, even though the card's width stays the
    // same.
    sizes.observe(inner);
    return () => sizes.disconnect();
  }, [ref]);

  const { scale, height } = size;
  return (
    <div
      ref={ref}
      style={{ height, maxWidth: WIDTH }}
      className={`mx-auto overflow-hidden ${reserveSpace ? 'min-h-60' : ''}`}
    >
      <div
        ref={place}
        style={{ width: WIDTH, scale: scale < 1 ? scale : undefined }}
        className="origin-top-left"
      />
    </div>
  );
}
