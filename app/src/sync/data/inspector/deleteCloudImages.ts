import type { BoardItem, TrashEntry } from '../../../records/card/boardItem';
import { isStoragePath } from '../../../records/card/isStoragePath';
import { readText } from '../../../storage/storedText';
import { TRASH_KEY } from '../../../storage/trash';
import { BOARD_KEY, BOARD_RECOVERY_KEY } from '../../../utils/boardSync';

/** The paths of these cards' uploaded images in the cloud. */
export function collectCloudImagePaths(
  items: readonly unknown[],
  { fromTrash = false } = {},
): string[] {
  const records = fromTrash ? items.map((entry) => (entry as TrashEntry | null)?.content) : items;
  const images = (records as (BoardItem | null)[]).filter((card) => card?.type === 'image');
  return [...new Set(images.map((card) => card?.content ?? '').filter(isStoragePath))];
}

/**
 * Deletes uploaded images from the cloud unless another card shows them. The cards that were deleted must
 * have left the storage before. An image that can't be deleted only takes up room in the cloud.
 */
export async function deleteCloudImages(paths: readonly string[]) {
  const cards = [BOARD_KEY, TRASH_KEY, BOARD_RECOVERY_KEY].map((key) => readText(key) ?? '');
  const unused = paths.filter((path) => !cards.some((text) => text.includes(path)));
  if (!unused.length) return;
  try {
    const { deleteImage } = await import('../../../services/cloudImages');
    const answers = await Promise.all(unused.map((path) => deleteImage(path)));
    answers.forEach(({ error }, place) => {
      if (error) console.warn('[DataModal] deleteImage failed:', unused[place], error);
    });
  } catch (error) {
    console.warn('[DataModal] deleteImage unexpected error:', unused, error);
  }
}
