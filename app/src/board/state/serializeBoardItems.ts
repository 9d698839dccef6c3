import type { BoardItem } from '../../records/card/boardItem';

/**
 * The cards that are stored. Images that are still being added are left out, since only this window
 * can read their address.
 */
export function serializeBoardItems(items: readonly BoardItem[]): readonly BoardItem[] {
  // A damaged value that is no list is passed on unchanged.
  return Array.isArray(items) && items.some(isOnItsWay)
    ? items.filter((item) => !isOnItsWay(item))
    : items;
}

/** Whether this is a picture that is still being added. */
export const isOnItsWay = ({ type, content, isImagePending }: BoardItem) =>
  type === 'image' && (isImagePending === true || /^blob:/.test(content));
