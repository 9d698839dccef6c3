/*
 * Draws one day of the archive: a heading made from the date, a button that copies the day, and as
 * many of its tasks as are mounted so far. Which text is being edited and what was copied last is
 * held further up and comes in as props, so the day and its tasks only compare their own keys with
 * it. The copy button takes all tasks of the day, including those that are not rendered yet.
 */
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { useToday } from '../../../hooks/useToday';
import type { Task, TaskId } from '../../../records/task/task';
import { CopyStatusIcon } from '../../../ui/CopyStatusIcon';
import { ModuleHeaderButton } from '../../../ui/ModuleHeaderButton';
import { idEquals } from '../../../utils/taskIdentity';
import type { ArchiveTab } from '../view/useArchiveView';
import { ArchivedTask } from './ArchivedTask';
import type { ArchiveActions } from './archiveActions';

type ArchiveDayProps = {
  /**
   * A date such as `2026-09-18`. It may be empty, which leads to the heading for an unknown time.
   */
  day: string;
  tasks: readonly Task[];
  /** How many of the tasks are rendered so far. */
  mounted: number;
  tab: ArchiveTab;
  editedId: TaskId | null;
  onEdit: (id: TaskId | null) => void;
  /** The id of the task that a preview shows. Null outside of previews. */
  previewId: string | null;
  /**
   * Holds either `day:` and a date or the plain id of a task, so one value marks the day button or
   * a single task as copied.
   */
  copiedKey: string | null;
  actions: ArchiveActions;
};

export const ArchiveDay = memo(function ArchiveDay({
  day,
  tasks,
  mounted,
  tab,
  editedId,
  onEdit,
  previewId,
  copiedKey,
  actions,
}: ArchiveDayProps) {
  const { t } = useTranslation();
  const today = useToday();
  const isToday = day === today;
  const copyKey = `day:${day}`;
  const isCopied = copiedKey === copyKey;
  // The year is left out when it is the current one. With today at 2026-09-19, the day 2026-09-18
  // becomes `09-18` and is labelled `09.18`, while 2025-12-31 stays whole and becomes
  // `2025.12.31`.
  const shownDay = day.slice(0, 4) === today.slice(0, 4) ? day.slice(5) : day;
  const label = isToday ? t('brainDump.today') : shownDay.replaceAll('-', '.');

  return (
    <li className="hover-area mx-auto max-w-3xl py-2 @lg:flex @lg:gap-3">
      <div
        className={`flex h-8 items-center gap-1 @lg:w-24 @lg:shrink-0 ${previewId === null ? 'sticky top-0 z-(--layer-lifted) self-start bg-surface' : ''}`}
      >
        <h3
          className={`font-medium text-note tabular-nums ${isToday ? 'text-accent-ink' : 'text-muted'}`}
        >
          {label || t('pasteBoard.thoughts.unknownTime')}
        </h3>
        {tab === 'completed' && tasks.length > 1 && (
          <ModuleHeaderButton
            compact
            title={t('brainDump.copyDay')}
            onClick={() => actions.copyTasks(tasks, copyKey)}
            className={isCopied ? '' : 'quiet'}
          >
            <CopyStatusIcon success={isCopied} />
          </ModuleHeaderButton>
        )}
      </div>
      <ul className="flex min-w-0 grow flex-col gap-1.5">
        {tasks.slice(0, mounted).map((task) => (
          <ArchivedTask
            key={task.id}
            task={task}
            tab={tab}
            isEdited={idEquals(task.id, editedId)}
            onEdit={onEdit}
            previewId={previewId}
            isCopied={copiedKey === String(task.id)}
            actions={actions}
          />
        ))}
      </ul>
    </li>
  );
});
