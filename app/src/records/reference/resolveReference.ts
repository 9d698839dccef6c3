import { BOARD_KEY } from '../../utils/boardSync';
import { findTaskByReference, findTaskInTreeByReference, idEquals } from '../../utils/taskIdentity';
import type { BoardItem, BoardItemId, TrashEntry } from '../card/boardItem';
import { getBoardItemTitle } from '../card/boardItemTitle';
import { getBoardItemText } from '../card/getBoardItemText';
import type { Task } from '../task/task';
import { getTaskLabel } from './getTaskLabel';
import type { ReferenceTarget } from './referenceLinks';
import { buildBoardPermalink, buildTaskPermalink } from './tavrin-permalinks';

/** What a chip or a preview shows of the card or task that a link leads to. */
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

/** A deleted card can be restored, while of a missing one nothing is known here. */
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
