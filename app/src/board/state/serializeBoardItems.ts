import type { BoardItem } from '../../records/card/boardItem';

/** An image on its way in has an address that only this window knows, so it is not stored yet. */
export function serializeBoardItems(items: readonly BoardItem[]): readonly BoardItem[] {
  // What is no list is none of the board's, and passes as it is.
  return Array.isArray(items) && items.some(isOnItsWay)
    ? items.filter((item) => !isOnItsWay(item))
    : items;
}

const isOnItsWay = ({ type, content, isImagePending }: BoardItem) =>
  type === 'image' && (isImagePending === true || /^blob:/.test(content));
