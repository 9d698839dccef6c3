import { CalendarIcon, XIcon } from 'lucide-react';
import { useTranslation } from 'react-i18next';
import { useToday } from '../../../hooks/useToday';
import { getTaskLabel } from '../../../records/reference/getTaskLabel';
import type { Task } from '../../../records/task/task';
import { formatRelativeTime } from '../../../utils/dateUtils';
import { PressableText } from '../../pieces/PressableText';
import { TaskCard } from '../../pieces/TaskCard';
import { TaskCardSummary } from '../../pieces/TaskCardSummary';
import type { TextDraft } from '../../pieces/textDrafts';
import { DueDateField } from './DueDateField';
import type { RowActions } from './rowActions';
import { TaskCheckbox } from './TaskCheckbox';

type ClosedTaskProps = { task: Task; edited?: TextDraft['part']; actions: RowActions };

/**
 * A task as a closed sticky note. Its check box and its delete button show in the margins while the
 * pointer is over the note.
 */
export function ClosedTask({ task, edited, actions }: ClosedTaskProps) {
  const { t } = useTranslation();
  // Renders again at midnight, when a date that was "tomorrow" becomes "today".
  useToday();
  return (
    // biome-ignore lint/a11y: the button inside opens the task for the keyboard and screen readers.
    <div onClick={() => actions.expand(task.id)}>
      <TaskCard
        task={task}
        style={task.done === true ? { rotate: 'none' } : undefined}
        className={`hover-area relative cursor-pointer px-8 in-data-touch:ps-10 in-data-touch:pe-4 transition-[scale,rotate] ${task.done === true ? 'scale-98' : ''} hover:scale-101`}
      >
        {/* Opens the task by keyboard. It covers the note, so that the focus ring surrounds the
            note, but lets the pointer through. */}
        <button
          type="button"
          aria-label={getTaskLabel(task)}
          aria-expanded={false}
          data-row-start
          className="pointer-events-none absolute inset-0 rounded-note"
        />
        <span className="quiet absolute start-2 top-2.5 in-data-touch:opacity-100!">
          <TaskCheckbox task={task} actions={actions} />
        </span>
        {edited === 'date' ? (
          <DueDateField taskId={task.id} />
        ) : (
          task.dueDate && (
            <button
              type="button"
              title={t('brainDump.clickToEditDate')}
              data-opens={t('brainDump.clickToEditDate')}
              onClick={(event) => {
                event.stopPropagation();
                actions.editDate(task);
              }}
              className="touch-target press me-2 inline-flex items-center gap-1 whitespace-nowrap rounded-full bg-surface/60 px-2 py-0.5 font-medium text-hint tabular-nums"
            >
              <CalendarIcon className="size-3" />
              {formatRelativeTime(task.dueDate, t)}
            </button>
          )
        )}
        <PressableText>
          <TaskCardSummary task={task} />
        </PressableText>
        <button
          type="button"
          title={t('common.delete')}
          aria-label={t('common.delete')}
          onClick={(event) => {
            event.stopPropagation();
            actions.cancel(task.id);
          }}
          className="quiet press absolute end-2 top-3 grid size-5 place-items-center rounded-full opacity-70 hover:bg-surface/60 hover:opacity-100 in-data-touch:hidden"
        >
          <XIcon className="size-3.5" />
        </button>
      </TaskCard>
    </div>
  );
}
