/*
 * Shows which tasks and cards are connected with one task or one card, in either direction.
 * `RelatedLinks` reads the contexts, works out the groups and stops there if nothing is found;
 * otherwise `RelatedSection` draws the heading, the count and the rows. Task rows can be ticked
 * when their task is editable, and rows of deleted cards offer a repair of the link. The tick is
 * kept in the row until the lists deliver a new task object.
 */
import { ArchiveIcon, BanIcon, CircleCheckIcon, CircleIcon, StickyNoteIcon } from 'lucide-react';
import { type SyntheticEvent, useContext, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { BoardItemId } from '../../records/card/boardItem';
import { getBoardItemTitle } from '../../records/card/boardItemTitle';
import type { BoardBacklink } from '../../records/reference/boardBacklinks';
import { getTaskLabel } from '../../records/reference/getTaskLabel';
import { buildBoardPermalink, buildTaskPermalink } from '../../records/reference/tavrin-permalinks';
import type { Task } from '../../records/task/task';
import { BoardItemsContext } from '../../references/BoardItemsContext';
import { BoardReferenceLink } from '../../references/chips/BoardReferenceLink';
import {
  BoardBacklinkIndexContext,
  ReferenceTasksContext,
  TaskToggleContext,
} from '../../references/taskContexts';
import { openBoardItemPreview, openTaskPreview } from '../../services/referencePreviews';
import { RenameReferenceContext } from '../../services/storedReferences';
import { Checkbox } from '../../ui/Checkbox';
import { TaskTextWithReferences } from '../pieces/TaskTextWithReferences';
import { RelatedItemRow } from './RelatedItemRow';
import {
  getCardsRelatedToCard,
  getCardsRelatedToTask,
  getTasksRelatedToCard,
  getTasksRelatedToTask,
  type RelatedCard,
  type RelatedGroup,
} from './relatedRecords';

/**
 * Exactly one of `task` and `itemId` is given. The `never` halves let a check of `task` tell the
 * compiler that `itemId` is present in the other case.
 */
type RelatedLinksProps = (
  | { task: Task; itemId?: never }
  | { task?: never; itemId: BoardItemId }
) & {
  /** Whether this stands inside a card. */
  compact?: boolean;
  /** Whether this is a panel of its own. */
  standalone?: boolean;
};

/** The tasks and cards that a task or a card links to, and those that link to it. */
export function RelatedLinks({ task, itemId, ...look }: RelatedLinksProps) {
  const cards = useContext(BoardItemsContext);
  const tasks = useContext(ReferenceTasksContext);
  const backlinks = useContext(BoardBacklinkIndexContext);

  // For a card, the prepared index supplies the tasks that link to it. For a task, the joined list
  // is searched directly.
  const taskGroups = task
    ? getTasksRelatedToTask(task, tasks)
    : getTasksRelatedToCard(itemId, cards, tasks, backlinks);
  const relatedCards = task
    ? getCardsRelatedToTask(task, cards)
    : getCardsRelatedToCard(itemId, cards);
  // Flattening counts each row, so a task listed with one of its steps adds 2.
  const count = taskGroups.flat().length + relatedCards.length;
  // Hundreds of cards have no related records but render with every change of the board, so the
  // rest is left to another component.
  return (
    count > 0 && (
      <RelatedSection taskGroups={taskGroups} relatedCards={relatedCards} count={count} {...look} />
    )
  );
}

type RelatedSectionProps = Pick<RelatedLinksProps, 'compact' | 'standalone'> & {
  taskGroups: readonly RelatedGroup[];
  relatedCards: readonly RelatedCard[];
  count: number;
};

/**
 * Draws the frame and the list. The type of a group guarantees a first entry, so its parent id can
 * be read without a check.
 */
function RelatedSection({
  taskGroups,
  relatedCards,
  count,
  compact = false,
  standalone = false,
}: RelatedSectionProps) {
  const { t } = useTranslation();
  // A standalone panel has a full border and ignores `compact`, which only changes the spacing
  // above and below the dividing line.
  const frame = standalone
    ? 'rounded-note border border-line bg-surface p-3'
    : `border-line border-t ${compact ? 'mt-2 pt-2' : 'mt-4 pt-4'}`;
  // The prefixes in the keys keep a task and a card with the same id apart. Only the first row of
  // a group has the arrow link, since every row of the group would open the same parent task.
  // Inside a group the path is the key: empty for the task itself, "11" for its step 11.
  return (
    // biome-ignore lint/a11y: only keeps clicks from the card or row around it.
    <section
      data-prevent-select-toggle="true"
      onClick={stop}
      onDoubleClick={stop}
      className={`hover-area text-ink text-note ${frame}`}
    >
      <h3 className="mb-1.5 flex items-center gap-1.5 font-medium text-hint text-muted">
        {t('pasteBoard.links.related')}
        <span className="tabular-nums">{count}</span>
      </h3>
      <ul className="flex flex-col gap-1.5">
        {taskGroups.map((group) => (
          <li key={`task:${group[0].parentId}`} className={BLOCK}>
            {group.map((entry, index) => (
              <RelatedTaskRow key={entry.path.join('/')} entry={entry} showPreview={index === 0} />
            ))}
          </li>
        ))}
        {relatedCards.map((related) => (
          <li key={`card:${related.id}`} className={BLOCK}>
            <RelatedCardRow {...related} />
          </li>
        ))}
      </ul>
    </section>
  );
}

/**
 * One task or step. `parentId` with `path` says where the record stands, and `storedState` which
 * list it is in, so the toggle can find it without searching by text.
 */
function RelatedTaskRow({ entry, showPreview }: { entry: BoardBacklink; showPreview: boolean }) {
  const { t } = useTranslation();
  const toggle = useContext(TaskToggleContext);
  const { task, state, editable, storedState, parentId, path } = entry;
  const title = getTaskLabel(task);
  const nested = path.length > 0;
  // Shows a tick at once. The lists follow when the page is at rest, and bring a new `task`, which
  // then counts instead.
  const [ticked, setTicked] = useState({ task, done: task.done === true });
  // The local tick counts only for the very object it was made on. After a tick on an open task,
  // `ticked` holds that object with true; once the lists bring another object, the comparison
  // fails and the stored `done` is shown, whichever value it has.
  const done = ticked.task === task ? ticked.done : task.done === true;
  const StateIcon = STATE_ICONS[state];
  // A check box needs both an editable entry and a toggle from the context. Otherwise the state is
  // shown as an icon with a name for screen readers.
  const leading =
    editable && toggle ? (
      <Checkbox
        variant="brainDump"
        shape={nested ? 'circle' : 'square'}
        checked={done}
        ariaLabel={title}
        onChange={() => {
          // If the toggle returns false, the box stays as it was, so a refused change never looks
          // done.
          if (toggle(parentId, path, storedState)) setTicked({ task, done: !done });
        }}
        className="md:m-0.5"
      />
    ) : (
      <StateIcon
        role="img"
        aria-label={t(
          state === 'archived' ? 'pasteBoard.tabs.archived' : `pasteBoard.links.${state}`,
        )}
        className="m-1 size-4 shrink-0 text-muted"
      />
    );
  // The address and the preview use the parent id even for a step, so a step opens the task it
  // belongs to.
  return (
    <RelatedItemRow
      leading={leading}
      title={title}
      content={<TaskTextWithReferences text={task.text} task={task} />}
      href={buildTaskPermalink(parentId)}
      onOpen={(event) => openTaskPreview(event, parentId)}
      label={`${t('pasteBoard.links.openTask')}: ${title}`}
      nested={nested}
      date={task.dueDate}
      showPreview={showPreview}
    />
  );
}

/** A related card. If it was deleted, the link to it can be repaired here. */
function RelatedCardRow({ id, card, label, holder }: RelatedCard) {
  const { t } = useTranslation();
  const renameReference = useContext(RenameReferenceContext);
  // For a deleted card the fallback is the text of the link that pointed to it, or a translated
  // word if no link was found.
  const title = getBoardItemTitle(card, label ?? t('pasteBoard.links.unavailable'));
  const href = buildBoardPermalink(id);
  // With a card, `content` stays undefined and the row shows the title. Without one, the icon and
  // the arrow are left out and a reference link takes their place. It can be repaired only if the
  // record holding the link is known, because that record's text has to be rewritten.
  return (
    <RelatedItemRow
      leading={card && <StickyNoteIcon className="m-1 size-4 shrink-0 text-muted" />}
      title={title}
      content={
        card ? undefined : (
          <BoardReferenceLink
            href={href}
            fallbackTitle={title}
            iconOnly
            onRepair={holder && ((item) => renameReference(holder, id, item))}
          />
        )
      }
      href={href}
      onOpen={(event) => openBoardItemPreview(event, id)}
      showPreview={Boolean(card)}
    />
  );
}

/**
 * This and the constants below are used by components further up. That works because the
 * components run only after the whole module has been evaluated.
 */
const BLOCK = 'rounded-control bg-sunken px-2.5 py-1';

/**
 * Must have an icon for each state an entry can have, since a row looks its state up here without
 * a fallback.
 */
const STATE_ICONS = {
  active: CircleIcon,
  completed: CircleCheckIcon,
  archived: ArchiveIcon,
  cancelled: BanIcon,
};

/**
 * Given to both click handlers of the section, so ticking a box or opening a link does not also
 * act on the surrounding card or row.
 */
const stop = (event: SyntheticEvent) => event.stopPropagation();
