import { useTranslation } from 'react-i18next';
import { Button } from '../../ui/Button';
import { EmptyState } from '../../ui/EmptyState';

type ListMessageProps = {
  kind: 'empty' | 'allDone' | 'missing';
  /** Leads back from a task that is not there to all others. */
  onShowAll?: () => void;
};

/** What stands in the list's place when it has nothing to show. */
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
