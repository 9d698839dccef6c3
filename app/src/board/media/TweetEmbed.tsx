import { ArrowUpRightIcon } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { EMBED_SCRIPTS } from '../../records/media/mediaHosts';
import { ExternalLink } from '../text/ExternalLink';
import { useInView } from '../text/useInView';
import { loadScript } from './loadScript';

const MOST_ATTEMPTS = 50;

type PostOptions = { theme: 'dark' | 'light'; lang: string };

declare global {
  interface Window {
    /** Defined by the social site's script. */
    twttr?: {
      widgets?: {
        createTweet: (
          id: string,
          place: HTMLElement,
          options: PostOptions,
        ) => Promise<HTMLElement | undefined>;
      };
    };
  }
}

/** Shows a post of the social site. It is drawn only while it is near the visible part of the page. */
export function TweetEmbed({ tweetId, theme }: { tweetId: string; theme?: string }) {
  const { t, i18n } = useTranslation();
  const { ref, inView } = useInView();
  const place = useRef<HTMLDivElement>(null);
  const [isShown, setShown] = useState(false);
  const lang = i18n.language.startsWith('zh') ? 'zh-cn' : 'en';
  const look = theme === 'dark' ? 'dark' : 'light';

  useEffect(() => {
    const element = place.current;
    if (!inView || !tweetId || !element) return;
    const stop = drawPost(tweetId, element, { theme: look, lang }, () => {
      element.style.minHeight = '';
      setShown(true);
    });
    return () => {
      stop();
      // The empty place keeps the post's height, so that the cards below don't move.
      element.style.minHeight = `${element.offsetHeight}px`;
      element.replaceChildren();
      setShown(false);
    };
  }, [tweetId, inView, look, lang]);

  return (
    <div ref={ref} className="relative">
      {!isShown && (
        <ExternalLink
          href={`https://x.com/i/status/${tweetId}`}
          className="absolute inset-0 flex items-center justify-center gap-1.5 rounded-note border border-line bg-sunken/60 text-muted text-note hover:text-ink"
        >
          {t('media.player.openInBrowser')}
          <ArrowUpRightIcon className="size-4" />
        </ExternalLink>
      )}
      <div ref={place} className="flex min-h-50 justify-center" />
    </div>
  );
}

/** Waits until the site's script is loaded, and loads it again if that failed. */
function drawPost(
  id: string,
  place: HTMLElement,
  options: PostOptions,
  onShown: () => void,
): () => void {
  let isOver = false;
  let timer: ReturnType<typeof setTimeout>;
  const draw = async (attempt: number) => {
    const { widgets } = window.twttr ?? {};
    if (widgets) {
      const post = await widgets.createTweet(id, place, options);
      if (isOver) post?.remove();
      else if (post) onShown();
    } else if (attempt < MOST_ATTEMPTS) {
      loadScript(EMBED_SCRIPTS.social);
      timer = setTimeout(draw, Math.min(2000, 100 + 50 * attempt), attempt + 1);
    }
  };
  void draw(0);
  return () => {
    isOver = true;
    clearTimeout(timer);
  };
}
