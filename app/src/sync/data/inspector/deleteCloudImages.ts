import type { BoardItem, TrashEntry } from '../../../records/card/boardItem';
import { isStoragePath } from '../../../records/card/isStoragePath';

/** Where the uploaded images of these cards are in the cloud. */
export function collectCloudImagePaths(
  items: readonly unknown[],
  { fromTrash = false } = {},
): string[] {
  const records = fromTrash ? items.map((entry) => (entry as TrashEntry | null)?.content) : items;
  const images = (records as (BoardItem | null)[]).filter((card) => card?.type === 'image');
  return [...new Set(images.map((card) => card?.content ?? '').filter(isStoragePath))];
}

/** An uploaded image leaves the cloud with its card, which is gone from this device already. */
export async function deleteCloudImages(paths: readonly string[]) {
  // Only a backup from elsewhere brings such cards to a device without an account.
  for (const path of paths) console.warn('No account to delete an uploaded image with:', path);
}
