/*
 * Lays out the board's pictures as a grid of square tiles on a `DarkView`. It keeps no state: the
 * caller supplies the pictures, and a press on a tile hands that tile's whole item back through
 * `onShowImagePreview`. Closing is left to `DarkView`, which receives `onClose`.
 */
import { ImagesIcon } from 'lucide-react';
import { useTranslation } from 'react-i18next';
import type { BoardItem } from '../../records/card/boardItem';
import { isStoragePath } from '../../records/card/isStoragePath';
import { ScrollArea } from '../../ui/ScrollArea';
import { formatItemDateDisplay } from '../../utils/dateUtils';
import { LazyImage } from '../card/LazyImage';
import { DarkView } from './DarkView';

type BoardGalleryModalProps = {
  /**
   * The tiles follow the order of this array, and the `id` of each item is its React key, so the
   * ids must be unique.
   */
  imageItems: readonly BoardItem[];
  onClose: () => void;
  onShowImagePreview: (image: BoardItem) => void;
};

/** Shows all pictures of the board side by side. */
export function BoardGalleryModal({
  imageItems,
  onClose,
  onShowImagePreview,
}: BoardGalleryModalProps) {
  const { t } = useTranslation();
  return (
    <DarkView
      aria-label={t('pasteBoard.galleryMode')}
      className="z-(--layer-toast) flex flex-col"
      onClose={onClose}
    >
      <h2 className="flex h-19 shrink-0 items-center gap-2 px-6 font-semibold">
        <ImagesIcon className="size-5 text-muted" />
        {t('pasteBoard.galleryMode')}
      </h2>
      <ScrollArea axis="managed" className="min-h-0 flex-1 overflow-y-auto px-6 pb-6">
        <ul className="mx-auto grid max-w-480 grid-cols-2 gap-6 md:grid-cols-3 lg:grid-cols-4 xl:grid-cols-5">
          {imageItems.map((image) => (
            <li key={image.id}>
              <Tile image={image} onShow={() => onShowImagePreview(image)} />
            </li>
          ))}
        </ul>
      </ScrollArea>
    </DarkView>
  );
}

/**
 * `content` holds either a storage path or a direct source, and `isStoragePath` decides which prop
 * `LazyImage` gets. The caption with name and date is transparent until the tile is hovered or
 * reached by keyboard.
 */
function Tile({ image, onShow }: { image: BoardItem; onShow: () => void }) {
  const { content, filename = '' } = image;
  return (
    <button
      type="button"
      aria-label={filename}
      onClick={onShow}
      className="group relative block aspect-square w-full overflow-hidden rounded-note bg-sunken"
    >
      <span className="block size-full transition group-hover:scale-105 group-hover:brightness-75 motion-reduce:scale-100">
        <LazyImage
          {...(isStoragePath(content) ? { storagePath: content } : { src: content })}
          unloadOnExit
          className="size-full object-cover"
        />
      </span>
      <span className="absolute inset-x-0 bottom-0 truncate p-3 text-start text-hint text-white opacity-0 transition-opacity group-hover:opacity-100 group-focus-visible:opacity-100">
        {filename}
        <br />
        {formatItemDateDisplay(image)}
      </span>
    </button>
  );
}
