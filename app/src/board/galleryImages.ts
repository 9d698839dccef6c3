import {
  type BoardItem,
  type BoardThought,
  getItemThoughts,
  type ThoughtImage,
} from '../records/card/boardItem';
import { getItemPartition } from '../records/card/itemPartition';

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

/** Shows a thought's picture where image cards are shown; it is never stored. */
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
