import { type MouseEvent, useEffect, useRef } from 'react';
import type { ThoughtImage } from '../../records/card/boardItem';
import { isStoragePath } from '../../records/card/isStoragePath';
import { SecureImage } from '../text/SecureImage';
import { toSafeSource } from '../text/toSafeLink';

const DOUBLE_CLICK_MS = 300;

type ThoughtPictureProps = {
  image: ThoughtImage;
  label: string;
  onShow: () => void;
  onEdit?: (event: MouseEvent) => void;
};

/** A click shows the picture large, and a double click edits the thought that it belongs to. */
export function ThoughtPicture({ image, label, onShow, onEdit }: ThoughtPictureProps) {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  const source = toSafeSource(image.src);
  const isStored = isStoragePath(source);
  // Empty for an address that would run a script, which data from other devices may contain.
  const href = isStored ? undefined : source || undefined;
  const Element = href ? 'a' : 'button';

  const click = (event: MouseEvent) => {
    // With these keys, the browser itself opens the picture in a new tab or window.
    if (href && (event.metaKey || event.ctrlKey || event.shiftKey)) return;
    event.preventDefault();
    event.stopPropagation();
    if (event.detail === 0) onShow();
    else if (event.detail === 1) timer.current = setTimeout(onShow, DOUBLE_CLICK_MS);
  };
  const edit = (event: MouseEvent) => {
    clearTimeout(timer.current);
    onEdit?.(event);
  };

  const looks = 'max-h-60 max-w-full rounded-note';
  return (
    <Element
      {...(href ? { href, target: '_blank', rel: 'noopener noreferrer' } : { type: 'button' })}
      aria-label={label}
      onClick={click}
      onDoubleClick={onEdit && edit}
      className="my-2 block w-fit max-w-full cursor-zoom-in rounded-note"
    >
      {isStored ? (
        <SecureImage storagePath={source} alt="" className={looks} />
      ) : (
        <img
          src={href}
          alt=""
          className={looks}
          draggable={false}
          referrerPolicy="no-referrer"
          loading="lazy"
        />
      )}
    </Element>
  );
}
