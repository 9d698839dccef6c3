/*
 * Holds the previewed picture and whether the gallery is open, and derives from the cards the one
 * picture list that both use.
 */
import { useMemo, useState } from 'react';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import type { BoardItem } from '../../records/card/boardItem';
import type { ImageItem } from '../cardProps';
import { collectGalleryImages, findNextImage } from '../gallery/galleryImages';

/**
 * Shows the board's pictures, one at a time or all in a gallery. They are collected only while one
 * of both is open.
 */
export function useGallery(items: readonly BoardItem[]) {
  const [activeItem, show] = useState<ImageItem | null>(null);
  const [isGalleryOpen, setGalleryOpen] = useState(false);
  const isShown = activeItem !== null || isGalleryOpen;
  const imageItems = useMemo(() => (isShown ? collectGalleryImages(items) : []), [isShown, items]);

  // Checked even while both are closed, when `imageItems` is empty, and stops at the first card
  // with a picture.
  const hasImages = useMemo(() => items.some(holdsImage), [items]);

  const functions = useStableFunctions({
    onShowImagePreview: (image: ImageItem) => show(image),
    onClose: () => show(null),
    // If there is no next picture, the current one stays.
    onNavigate: (direction: 'prev' | 'next') =>
      show((active) => findNextImage(imageItems, active, direction) ?? active),
    openGallery: () => setGalleryOpen(true),
    closeGallery: () => setGalleryOpen(false),
  });
  // Undefined when there is nothing to open. It has to come after the spread below, which would
  // otherwise restore the function.
  const openGallery = hasImages ? functions.openGallery : undefined;
  return { activeItem, imageItems, isGalleryOpen, ...functions, openGallery };
}

const holdsImage = ({ type, thoughts }: BoardItem) =>
  type === 'image' || thoughts?.some(({ images }) => images?.length);
