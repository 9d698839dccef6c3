import {
  type BoardItem,
  type BoardThought,
  getItemThoughts,
  type ThoughtImage,
} from '../../records/card/boardItem';
import { getItemPartition } from '../../records/card/itemPartition';
import { idEquals } from '../../utils/taskIdentity';
import type { ImageItem } from '../cardProps';

/** All pictures of the board in its order: each image card, and the pictures in each card's thoughts. */
export function collectGalleryImages(items: readonly BoardItem[]): BoardItem[] {
  return items.flatMap((item) => [
    ...(item.type === 'image' ? [item] : []),
    ...getItemThoughts(item).flatMap((thought) =>
      (thought.images ?? []).flatMap((image, place) =>
        image.src ? createThoughtImageItem(item, thought, image, place) : [],
      ),
    ),
  ]);
}

/** The picture before or after this one. The first one follows the last. */
export function findNextImage<Item extends ImageItem>(
  images: readonly Item[],
  active: ImageItem | null,
  direction: 'prev' | 'next',
): Item | null {
  const place = active ? findImagePlace(images, active) : -1;
  if (place < 0) return null;
  return images.at((place + (direction === 'next' ? 1 : -1)) % images.length) ?? null;
}

/**
 * The position of a picture, or -1 for a picture in a text, which has no id and is not in the
 * gallery.
 */
export function findImagePlace(images: readonly ImageItem[], { id }: ImageItem): number {
  if (id === undefined) return -1;
  return images.findIndex((image) => image.id !== undefined && idEquals(image.id, id));
}

/**
 * Turns a picture of a thought into an image card, so that it can be shown like one. This card is
 * never stored.
 */
export function createThoughtImageItem(
  item: BoardItem,
  thought: BoardThought,
  image: ThoughtImage,
  place: number,
): BoardItem {
  return {
    id: `thought-image:${item.id}:${thought.id}:${image.id ?? place}`,
    type: 'image',
    content: image.src,
    filename: image.name || 'image',
    createdAt: thought.createdAt || item.createdAt,
    partition: getItemPartition(item),
  };
}
