import { useTranslation } from 'react-i18next';
import { Button } from '../../ui/Button';
import { EmptyState } from '../../ui/EmptyState';

type ListMessageProps = {
  kind: 'empty' | 'allDone' | 'missing';
  /** Shows all tasks again, after a link led to a task that does not exist. */
  onShowAll?: () => void;
};

/** The message in place of the notes when there are none to show. */
export function ListMessage({ kind, onShowAll }: ListMessageProps) {
  const { t } = useTranslation();
  if (kind !== 'missing') {
    const hint = kind === 'empty' ? 'brainDump.emptyStateHint' : 'brainDump.allDoneHint';
    const title = kind === 'empty' ? 'brainDump.emptyState' : 'brainDump.allDone';
    return <EmptyState title={t(title)} hint={t(hint)} />;
  }
  return (
    <div role="status">
      <EmptyState title={t('pasteBoard.links.taskUnavailable')}>
        {onShowAll && (
          <Button look="plain" onClick={onShowAll}>
            {t('pasteBoard.links.allTasks')}
          </Button>
        )}
      </EmptyState>
    </div>
  );
}
