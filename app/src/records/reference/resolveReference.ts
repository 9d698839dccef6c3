import { BOARD_KEY } from '../../utils/boardSync';
import { findTaskByReference, findTaskInTreeByReference, idEquals } from '../../utils/taskIdentity';
import type { BoardItem, BoardItemId, TrashEntry } from '../card/boardItem';
import { getBoardItemTitle } from '../card/boardItemTitle';
import { getBoardItemText } from '../card/getBoardItemText';
import type { Task } from '../task/task';
import { getTaskLabel } from './getTaskLabel';
import type { ReferenceTarget } from './referenceLinks';
import { buildBoardPermalink, buildTaskPermalink } from './tavrin-permalinks';

/** The card or task to which a link leads, with what chips and previews show of it. */
export function resolveReference(
  { kind, sourceId }: ReferenceTarget,
  tasks: readonly Task[],
  items: readonly BoardItem[],
) {
  if (kind === 'task') {
    const source =
      findTaskByReference(tasks, sourceId) ?? findTaskInTreeByReference(tasks, sourceId);
    if (!source) return null;
    const { id, text } = source;
    return { title: getTaskLabel(source), content: text, url: buildTaskPermalink(id), source };
  }
  const source = items.find(({ id }) => idEquals(id, sourceId));
  if (!source) return null;
  return {
    title: getBoardItemTitle(source),
    content: getBoardItemText(source),
    url: buildBoardPermalink(source.id),
    source,
  };
}

/**
 * Whether a card exists, was deleted or is unknown on this device. A deleted card may be in the trash.
 */
export function getReferenceAvailability(
  id: BoardItemId,
  items: readonly BoardItem[],
  trash: readonly TrashEntry[] = [],
  tombstones: Record<string, Record<string, string>> = {},
): 'available' | 'deleted' | 'missing' {
  if (items.some((item) => idEquals(item.id, id))) return 'available';
  const isInTrash = trash.some(
    ({ sourceKey, content }) =>
      sourceKey === BOARD_KEY && idEquals((content as Partial<BoardItem> | null)?.id, id),
  );
  return isInTrash || Object.hasOwn(tombstones[BOARD_KEY] ?? {}, id) ? 'deleted' : 'missing';
}
