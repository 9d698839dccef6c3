import type { BoardItem } from '../../../records/card/boardItem';
import { isStoragePath } from '../../../records/card/isStoragePath';

/** An uploaded image leaves the cloud with its card, which is gone from this device already. */
export function deleteCloudImages(records: readonly unknown[]) {
  const images = (records as BoardItem[]).filter((card) => card?.type === 'image');
  const paths = new Set(images.map(({ content }) => content).filter(isStoragePath));
  // Only a backup from elsewhere brings such cards to a device without an account.
  for (const path of paths) console.warn('No account to delete an uploaded image with:', path);
}
