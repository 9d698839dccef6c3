import { ImageOffIcon } from 'lucide-react';
import { type ComponentProps, useEffect, useState } from 'react';
import { ImageSkeleton } from '../text/ImageSkeleton';
import { SecureImage } from '../text/SecureImage';
import { useInView } from '../text/useInView';

type LazyImageProps = ComponentProps<'img'> & {
  /** The path of a picture in the user's account, used in place of `src`. */
  storagePath?: string;
  placeholderClassName?: string;
  /** Removes the picture some time after it has left the window, to free its memory. */
  unloadOnExit?: boolean;
  rootMargin?: string;
  unloadDelayMs?: number;
};

/**
 * A picture with a placeholder while it loads. Pictures of the account and those with
 * `unloadOnExit` load only when they come near the window.
 */
export function LazyImage({
  src = '',
  storagePath,
  alt = '',
  className = '',
  placeholderClassName = '',
  unloadOnExit = false,
  rootMargin = '400px',
  unloadDelayMs = 1500,
  onLoad,
  onError,
  ...image
}: LazyImageProps) {
  const key = storagePath ? `storage:${storagePath}` : `src:${shorten(src)}`;
  const isWatched = Boolean(storagePath) || unloadOnExit;
  const { ref, inView } = useInView<HTMLSpanElement>({ rootMargin, enabled: isWatched });
  const [mountedKey, setMountedKey] = useState(isWatched ? null : key);
  const [failedKey, setFailedKey] = useState<string>();
  const [, setLoadedKey] = useState<string>();

  useEffect(() => {
    if (inView) return setMountedKey(key);
    if (!unloadOnExit) return;
    const timer = setTimeout(setMountedKey, unloadDelayMs, null);
    return () => clearTimeout(timer);
  }, [inView, key, unloadOnExit, unloadDelayMs]);

  const isMounted = mountedKey === key;
  const isLoaded = loadedKeys.has(key);
  const looks = `${className} transition-opacity duration-300 ${isLoaded ? '' : 'opacity-0'}`;
  const shared: ComponentProps<'img'> = {
    ...image,
    alt,
    loading: 'eager',
    className: looks,
    onLoad(event) {
      remember(key);
      setLoadedKey(key);
      onLoad?.(event);
    },
  };

  return (
    <span
      ref={ref}
      className={`relative block ${className} ${isLoaded ? '' : placeholderClassName}`}
    >
      {isMounted && failedKey === key && (
        <span
          role="img"
          aria-label={alt}
          className="grid size-full min-h-24 place-items-center rounded-inner bg-sunken text-faint"
        >
          <ImageOffIcon className="size-5" />
        </span>
      )}
      {isMounted && failedKey !== key && (
        <>
          {!isLoaded && (
            <span className="absolute inset-0 grid">
              <ImageSkeleton key={key} className="h-full" />
            </span>
          )}
          {storagePath ? (
            <SecureImage
              {...shared}
              storagePath={storagePath}
              showLoading={false}
              onError={() => setFailedKey(key)}
            />
          ) : (
            <img
              {...shared}
              alt={alt}
              src={src || undefined}
              decoding="async"
              fetchPriority="low"
              referrerPolicy="no-referrer"
              onError={onError ?? (() => setFailedKey(key))}
            />
          )}
        </>
      )}
    </span>
  );
}

const MAX_REMEMBERED = 2000;
const loadedKeys = new Set<string>();

function remember(key: string) {
  loadedKeys.add(key);
  const [oldest] = loadedKeys;
  if (loadedKeys.size > MAX_REMEMBERED && oldest) loadedKeys.delete(oldest);
}

/**
 * Shortens data URLs, which hold the whole picture: as a key, it would stay in memory long after
 * its card is gone.
 */
function shorten(address: string): string {
  return address.length > 2000 ? `${address.length}:${address.slice(-200)}` : address;
}
