import { XIcon } from 'lucide-react';
import { useTranslation } from 'react-i18next';
import type { Task, TaskId } from '../../../records/task/task';
import { ModuleHeaderButton } from '../../../ui/ModuleHeaderButton';
import type { TaskLists } from '../../taskLists';
import type { TaskOperations } from '../taskOperations';
import type { ArchiveView as View } from '../view/useArchiveView';

export type ArchiveViewProps = Pick<TaskLists, 'archivedTasks' | 'cancelledTasks'> & {
  /** Which records are shown, and the functions that change it. */
  view: View;
  operations: TaskOperations;
  /** These also lead the list to where the task went. */
  onRestore: (task: Task) => void;
  onReuse: (task: Task) => void;
  onCancel: (id: TaskId) => void;
  /** The one task that a link or a preview asks for. */
  linkId: string | null;
  onClearLink: () => void;
  isPreview: boolean;
  /** A preview that flows with the text around it. */
  isInline: boolean;
};

/** The tasks that are done or were given up. */
export default function ArchiveView({ view }: ArchiveViewProps) {
  const { t } = useTranslation();
  return (
    <section className="absolute inset-0 z-(--layer-lifted) flex flex-col bg-surface p-5">
      <header className="flex items-center justify-between">
        <h2 className="font-semibold text-body">{t('brainDump.archived')}</h2>
        <ModuleHeaderButton title={t('common.close')} onClick={() => view.setOpen(false)}>
          <XIcon />
        </ModuleHeaderButton>
      </header>
    </section>
  );
}
