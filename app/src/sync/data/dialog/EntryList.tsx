/*
 * Draws the entries of one storage key as rows, with a count above them and a message if there are
 * none. Rows are mounted in portions, and the parent holds the one open question for deletion.
 */
import { useTranslation } from 'react-i18next';
import { useMountedRows } from '../../../hooks/useMountedRows';
import { BOARD_KEY } from '../../../utils/boardSync';
import { getEntryName, type InspectedEntry } from '../inspector/parseInspectedValue';
import type { StorageKey } from '../inspector/storageKeys';
import { EntryRow } from './EntryRow';

const FIRST_ROWS = 16;

type EntryListProps = {
  storageKey: StorageKey;
  entries: readonly InspectedEntry[];
  asked: string | null;
  ask: (question: string | null) => void;
};

export function EntryList({ storageKey, entries, asked, ask }: EntryListProps) {
  const { t } = useTranslation();
  // While rows are missing, an empty last item carries endRef, which gives the hook an element at
  // the end of the list to watch.
  const { count, endRef, isComplete } = useMountedRows(entries.length, FIRST_ROWS);
  return (
    <div className="border-line border-t bg-sunken/50 pb-2">
      <p className="flex justify-between gap-3 px-4 py-2 text-hint text-muted">
        <span>{t('data.storage.details', { count: entries.length })}</span>
        <span>
          {storageKey === BOARD_KEY ? t('data.storage.sortBySize') : t('data.storage.listView')}
        </span>
      </p>
      {!entries.length && (
        <p className="px-4 py-3 text-center text-muted text-note">{t('data.storage.emptyItems')}</p>
      )}
      <ul>
        {entries.slice(0, count).map((entry) => {
          const name = getEntryName(entry);
          // The storage key is part of the question, so entries with the same name under two keys
          // do not both ask. Within one list the name must be unique, as it is also the React key.
          const question = `${storageKey} ${name}`;
          return (
            <EntryRow
              key={name}
              storageKey={storageKey}
              entry={entry}
              question={question}
              isAsked={asked === question}
              ask={ask}
            />
          );
        })}
        {!isComplete && <li ref={endRef} />}
      </ul>
    </div>
  );
}
