import { ArrowUpIcon, BrainIcon } from 'lucide-react';
import { useDeferredValue } from 'react';
import { useTranslation } from 'react-i18next';
import { useSessionDraft } from '../../hooks/useSessionDraft';
import { insertTasksFromText } from '../../records/task/insertTasksFromText';
import type { Task } from '../../records/task/task';
import { Card } from '../../ui/Card';
import { CardHeader } from '../../ui/CardHeader';
import { ComposerInput } from '../../ui/ComposerInput';
import { ModuleTitleToggle } from '../../ui/ModuleTitleToggle';
import type { ModuleProps } from '../../ui/moduleProps';
import { useToggleTask } from '../useToggleTask';
import { TaskRow } from './TaskRow';

type TaskList = readonly Task[];

type BrainDumpProps = Pick<ModuleProps, 'playSound'> & {
  tasks: TaskList;
  setTasks: (change: (stored: TaskList) => TaskList) => boolean;
  archivedTasks: TaskList;
  cancelledTasks: TaskList;
};

/** Where the user empties the head: what is typed below becomes the notes above. */
export default function BrainDump({
  tasks,
  setTasks,
  archivedTasks,
  cancelledTasks,
  playSound,
}: BrainDumpProps) {
  const { t } = useTranslation();
  const [draft, setDraft, , attachDraft] = useSessionDraft('nefo-brain-dump-input-draft');
  // The rest of a long list follows once the first screen stands.
  const shownCount = useDeferredValue(Number.POSITIVE_INFINITY, 50);

  const submit = () => {
    let inserted = false;
    const saved = setTasks((stored) => {
      const reservedCollections = [archivedTasks, cancelledTasks];
      const result = insertTasksFromText(stored, draft, { reservedCollections });
      inserted = result.ok;
      return result.ok ? result.tasks : stored;
    });
    if (saved && inserted) setDraft('');
  };

  const toggle = useToggleTask(setTasks, playSound);

  return (
    <Card className="flex h-full flex-col">
      <CardHeader title={<ModuleTitleToggle icon={BrainIcon}>Brain Dump</ModuleTitleToggle>} />
      {tasks.length ? (
        <ul className="-mx-2 flex min-h-0 grow flex-col gap-2.5 overflow-y-auto px-2 py-1">
          {tasks.slice(0, shownCount).map((task) => (
            <TaskRow key={task.id} task={task} onToggle={toggle} />
          ))}
        </ul>
      ) : (
        <p className="m-auto text-center text-muted">
          {t('brainDump.emptyState')}
          <br />
          {t('brainDump.emptyStateHint')}
        </p>
      )}
      <ComposerInput
        multiline
        inputRef={attachDraft}
        value={draft}
        onChange={(event) => setDraft(event.target.value)}
        onSubmit={submit}
        placeholder={t('brainDump.placeholderDesktop')}
        inputProps={{
          'aria-label': t('brainDump.placeholderDesktop'),
          onKeyDown: (event) => {
            if (event.key !== 'Enter' || event.shiftKey) return;
            event.preventDefault();
            event.currentTarget.form?.requestSubmit();
          },
        }}
        button={<ArrowUpIcon className="size-4" />}
        buttonProps={{ title: t('common.send') }}
        buttonDisabled={!draft.trim()}
        formClassName="mt-3"
      />
    </Card>
  );
}
