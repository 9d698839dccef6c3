/*
 * Joins the stored cards and three stored task lists into what a note can refer to. Both functions
 * look a target up in this data first, and build a permalink from its kind and id when the lookup
 * gives no address. So a link can be made and opened for a target that is not in the lists.
 */
import { useCallback } from 'react';
import { getDesktopBridge } from '../../bridge/pageHost';
import { useAsyncStickyState } from '../../hooks/useAsyncStickyState';
import type { BoardItem } from '../../records/card/boardItem';
import type { ReferenceTarget } from '../../records/reference/referenceLinks';
import { joinReferenceTasks } from '../../records/reference/referenceTasks';
import { createMarkdownLink } from '../../records/reference/referenceText';
import { resolveReference } from '../../records/reference/resolveReference';
import { buildBoardPermalink, buildTaskPermalink } from '../../records/reference/tavrin-permalinks';
import type { Task } from '../../records/task/task';
import { isTaken } from '../../services/referencePreviews';
import { BOARD_KEY } from '../../utils/boardSync';

/** The cards and tasks that a note can link to, and functions that make and open such links. */
export function useNoteReferences() {
  const [items] = useAsyncStickyState<readonly BoardItem[]>(NONE, BOARD_KEY);
  const [active] = useAsyncStickyState<readonly Task[]>(NONE, 'nefo-tasks');
  const [archived] = useAsyncStickyState<readonly Task[]>(NONE, 'nefo-archived-tasks');
  const [cancelled] = useAsyncStickyState<readonly Task[]>(NONE, 'nefo-cancelled-tasks');
  const tasks = joinReferenceTasks(active, archived, cancelled);

  const toLink = useCallback(
    (target: ReferenceTarget, title?: string) => {
      const source = resolveReference(target, tasks, items);
      // Brackets and line breaks would break the Markdown link, so each becomes a space: "[Plan]
      // B" gives "Plan] B" without its brackets, trimmed to "Plan  B". If nothing is left, the id
      // is the label.
      const label = (title || source?.title || '').replace(/[[\]\r\n]/g, ' ').trim();
      return createMarkdownLink(label || target.sourceId, source?.url ?? getPermalink(target));
    },
    [tasks, items],
  );

  const openReference = useCallback(
    (target: ReferenceTarget) => {
      if (isTaken(`${target.kind}:preview`, target.sourceId)) return;
      const url = resolveReference(target, tasks, items)?.url ?? getPermalink(target);
      // Without a bridge, or one that cannot open addresses, nothing happens.
      getDesktopBridge()?.openExternal?.(url);
    },
    [tasks, items],
  );

  return { items, tasks, toLink, openReference };
}

const NONE: never[] = [];

const getPermalink = ({ kind, sourceId }: ReferenceTarget) =>
  kind === 'board' ? buildBoardPermalink(sourceId) : buildTaskPermalink(sourceId);
