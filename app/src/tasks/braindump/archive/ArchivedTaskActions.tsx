/*
 * Shows what can be done with one archived or cancelled task, at the end of its row. The trigger
 * button measures itself and stores a menu position; while there is one, the menu is mounted with
 * the props of the row, and closing it clears the position. The state decides whether the heart is
 * shown and which items the menu holds. No task is changed here: every choice but the details ends
 * in a callback of the parent.
 */
import {
  CheckIcon,
  CopyIcon,
  EllipsisIcon,
  EyeIcon,
  HeartIcon,
  RotateCcwIcon,
  Trash2Icon,
  Undo2Icon,
} from 'lucide-react';
import { type ComponentProps, type MouseEvent, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { buildTaskPermalink } from '../../../records/reference/tavrin-permalinks';
import type { Task } from '../../../records/task/task';
import { openTaskPreview } from '../../../services/referencePreviews';
import { ModuleHeaderButton } from '../../../ui/ModuleHeaderButton';
import { PopoverMenu, type PopoverMenuItem } from '../../../ui/PopoverMenu';
import { getTaskTimeLabel } from './getTaskTimeLabel';

type ArchivedTaskActionsProps = {
  task: Task;
  state: 'completed' | 'cancelled';
  /**
   * While true, a check mark replaces the ellipsis and the button loses its `quiet` class.
   */
  copied: boolean;
  onCopy: () => void;
  onLike: () => void;
  onReuse: () => void;
  /**
   * Reached only from the menu of a cancelled task, as `onCopy` and `onReuse` are only from that
   * of a completed one.
   */
  onRestore: () => void;
  onDelete: () => void;
};

/**
 * The time of an archived or cancelled task, its heart, and the menu with all else that can be done
 * with it.
 */
export function ArchivedTaskActions(props: ArchivedTaskActionsProps) {
  const { task, state, copied, onLike } = props;
  const { t } = useTranslation();
  const more = useRef<HTMLButtonElement>(null);
  // Holds both whether the menu is open and where it stands: null means closed.
  const [corner, setCorner] = useState<{ x: number; y: number } | null>(null);
  // Empty when there is no time of day to show, and then no label is rendered.
  const time = getTaskTimeLabel(task, state);

  return (
    <div data-archived-task-actions className="flex h-6 shrink-0 items-center">
      {time && <span className="me-1 text-hint text-muted tabular-nums">{time}</span>}
      {state === 'completed' && (
        <ModuleHeaderButton
          compact
          title={t(task.liked ? 'brainDump.unfavorite' : 'brainDump.favorite')}
          aria-pressed={task.liked === true}
          onClick={onLike}
          className={task.liked ? '' : 'quiet'}
        >
          <HeartIcon className={task.liked ? 'fill-danger text-danger' : ''} />
        </ModuleHeaderButton>
      )}
      <span className={copied ? '' : 'quiet'}>
        <ModuleHeaderButton
          ref={more}
          compact
          title={t('common.more')}
          aria-haspopup="menu"
          onClick={({ currentTarget }) => {
            // The menu is placed 192 pixels left of the button's right edge and 4 below its
            // bottom: right 800 and bottom 300 give x 608 and y 304. A press while it is open
            // closes it instead.
            const { right, bottom } = currentTarget.getBoundingClientRect();
            setCorner(corner ? null : { x: right - 192, y: bottom + 4 });
          }}
        >
          {copied ? <CheckIcon className="text-success" /> : <EllipsisIcon />}
        </ModuleHeaderButton>
      </span>
      {corner && (
        <ActionMenu {...props} {...corner} trigger={more.current} onClose={() => setCorner(null)} />
      )}
    </div>
  );
}

type ActionMenuProps = ArchivedTaskActionsProps &
  Pick<ComponentProps<typeof PopoverMenu>, 'x' | 'y' | 'trigger' | 'onClose'>;

/**
 * A component of its own, so that only the open menu is rendered, and not one for each row of a
 * long list.
 */
function ActionMenu({
  task,
  state,
  x,
  y,
  trigger,
  onCopy,
  onReuse,
  onRestore,
  onDelete,
  onClose,
}: ActionMenuProps) {
  const { t } = useTranslation();
  const showDetails = (event: MouseEvent) => {
    openTaskPreview(event, task.id);
    // A preview that opens marks the event as handled by preventing its default. If that has not
    // happened, the page of the task is loaded instead.
    if (!event.defaultPrevented) window.location.assign(buildTaskPermalink(task.id));
  };
  const details = {
    id: 'details',
    label: t('pasteBoard.links.openTask'),
    icon: <EyeIcon />,
    onSelect: showDetails,
  };
  // The label is added per state, since the same callback stands for deleting and for deleting
  // permanently.
  const remove = { id: 'delete', icon: <Trash2Icon />, onSelect: onDelete, danger: true };
  const items: PopoverMenuItem[] =
    state === 'completed'
      ? [
          details,
          { id: 'copy', label: t('brainDump.copy'), icon: <CopyIcon />, onSelect: onCopy },
          {
            id: 'reuse',
            label: t('brainDump.doItAgain'),
            icon: <RotateCcwIcon />,
            onSelect: onReuse,
          },
          { ...remove, label: t('common.delete') },
        ]
      : [
          details,
          {
            id: 'restore',
            label: t('brainDump.restoreTask'),
            icon: <Undo2Icon />,
            onSelect: onRestore,
          },
          { ...remove, label: t('brainDump.deletePermanently') },
        ];
  return (
    <PopoverMenu
      open
      x={x}
      y={y}
      trigger={trigger}
      items={items}
      onClose={onClose}
      label={t('common.more')}
    />
  );
}
