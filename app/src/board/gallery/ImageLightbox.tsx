import { ChevronLeftIcon, ChevronRightIcon } from 'lucide-react';
import { useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { isStoragePath } from '../../records/card/isStoragePath';
import type { ImageItem } from '../cardProps';
import { SecureImage } from '../text/SecureImage';
import { DarkView, darkButtonClass } from './DarkView';
import { findImagePlace } from './galleryImages';

type ImageLightboxProps = {
  activeItem: ImageItem | null;
  /** All pictures of the board. Empty while the lightbox is closed. */
  imageItems: readonly ImageItem[];
  onClose: () => void;
  onNavigate: (direction: 'prev' | 'next') => void;
};

/** Shows one picture in the whole window, with arrows to the others. */
export function ImageLightbox({ activeItem, ...props }: ImageLightboxProps) {
  return activeItem && <Lightbox activeItem={activeItem} {...props} />;
}

const SWIPE = 60;

function Lightbox({
  activeItem,
  imageItems,
  onClose,
  onNavigate,
}: ImageLightboxProps & { activeItem: ImageItem }) {
  const { t } = useTranslation();
  const touchedAt = useRef(0);
  // The card may have changed since its picture was opened.
  const { content, filename = '' } =
    imageItems[findImagePlace(imageItems, activeItem)] ?? activeItem;
  const looks = {
    alt: filename,
    draggable: false,
    className: 'max-h-full max-w-full select-none object-contain',
  };

  return (
    <DarkView
      aria-label={filename}
      className="z-(--layer-lightbox) p-4"
      onClose={onClose}
      onKeyDown={({ key }) => {
        if (key === 'ArrowLeft') onNavigate('prev');
        if (key === 'ArrowRight') onNavigate('next');
      }}
      // A press that just misses an arrow must not close the picture, so only the edge of the window
      // does.
      onClick={(event) => {
        event.stopPropagation();
        if (event.target === event.currentTarget) onClose();
      }}
    >
      <div className="relative grid size-full place-items-center">
        <div
          // A row that grows with its content would let a tall picture leave the window.
          className="grid h-[80vh] w-[calc(100%-12vw)] touch-none grid-cols-1 grid-rows-1 place-items-center md:w-[calc(100%-20vw)]"
          onPointerDown={({ clientX }) => {
            touchedAt.current = clientX;
          }}
          onPointerUp={({ clientX, pointerType }) => {
            const way = clientX - touchedAt.current;
            if (pointerType === 'touch' && Math.abs(way) > SWIPE) {
              onNavigate(way > 0 ? 'prev' : 'next');
            }
          }}
        >
          {isStoragePath(content) ? (
            <SecureImage key={content} storagePath={content} {...looks} />
          ) : (
            // biome-ignore lint/a11y/useAltText: it stands among the looks.
            <img key={content} src={content} referrerPolicy="no-referrer" {...looks} />
          )}
        </div>
        {(['prev', 'next'] as const).map((direction) => {
          const Icon = direction === 'prev' ? ChevronLeftIcon : ChevronRightIcon;
          return (
            <button
              key={direction}
              type="button"
              aria-label={t(`pasteBoard.gallery.${direction}`)}
              disabled={imageItems.length < 2}
              onClick={() => onNavigate(direction)}
              className={`${darkButtonClass} absolute ${direction === 'prev' ? 'left-0' : 'right-0'}`}
            >
              <Icon className="size-5" />
            </button>
          );
        })}
      </div>
    </DarkView>
  );
}
