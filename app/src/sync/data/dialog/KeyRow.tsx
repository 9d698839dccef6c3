/*
 * Draws one stored key as a button that opens it, with its size and a button for its deletion, and
 * its entries below while it is open. The row keeps no state: whether it is open follows from its
 * data, and the question about a deletion comes from the list above. The same asked and ask are
 * passed on to the entries, so a key and its entries share one question.
 */
import { ChevronRightIcon } from 'lucide-react';
import { useTranslation } from 'react-i18next';
import { TRASH_KEY } from '../../../storage/trash';
import { Badge } from '../../../ui/Badge';
import { deleteStorageKey } from '../inspector/deleteStorageKey';
import { formatBytes } from '../inspector/formatBytes';
import type { FoundKey } from '../inspector/searchStorage';
import { getKeyLabel } from '../inspector/storageKeys';
import { DeleteButton } from './DeleteButton';
import { EntryList } from './EntryList';
import { getKeyColor } from './keyColors';

/**
 * One mebibyte, 1,048,576 bytes. A size of just that still gets the neutral badge, since the
 * comparison is strict.
 */
const MUCH = 1024 ** 2;

type KeyRowProps = {
  inspected: FoundKey;
  onToggle: () => void;
  asked: string | null;
  /**
   * Null withdraws the question.
   */
  ask: (question: string | null) => void;
};

export function KeyRow({ inspected, onToggle, asked, ask }: KeyRowProps) {
  const { t } = useTranslation();
  // Null entries mean a closed row, while an empty list still counts as open. Undefined matches
  // hide the line with the count, but a count of 0 would be shown.
  const { key, size, entries, matches } = inspected;
  const label = getKeyLabel(key, t);
  // The question may also name an entry of this key. Only the bare key is a question about the
  // whole row, so the texts must match exactly.
  const isAsked = asked === key;
  return (
    <li>
      <div className={`bg-surface ${entries ? 'sticky top-0 z-(--layer-lifted)' : ''}`}>
        <div className="flex items-center gap-2 pe-2">
          <button
            type="button"
            title={key}
            aria-expanded={entries !== null}
            onClick={onToggle}
            className="flex min-h-13 min-w-0 flex-1 items-center gap-3 ps-4 text-start -outline-offset-2"
          >
            <span className={`size-2.5 shrink-0 rounded-full ${getKeyColor(key)}`} />
            <span className="min-w-0 flex-1">
              <span className="block truncate font-medium">{label}</span>
              {matches !== undefined && (
                <span className="block text-accent-ink text-hint">
                  {t('data.storage.foundMatches', { count: matches })}
                </span>
              )}
            </span>
            <Badge tone={size > MUCH ? 'warning' : 'neutral'}>{formatBytes(size)}</Badge>
            <ChevronRightIcon
              className={`size-4 shrink-0 text-muted transition ${entries ? 'rotate-90' : ''}`}
            />
          </button>
          <DeleteButton
            title={t('data.storage.delete')}
            isAsked={isAsked}
            ask={(isAsked) => ask(isAsked ? key : null)}
            onDelete={() => deleteStorageKey(key)}
          />
        </div>
        {isAsked && (
          <p role="alert" className="px-4 pb-3 text-danger-ink text-note">
            {key === TRASH_KEY
              ? t('data.storage.trashClearMsg')
              : t('data.storage.clearConfirmMsg', { key: label })}
          </p>
        )}
      </div>
      {entries && <EntryList storageKey={key} entries={entries} asked={asked} ask={ask} />}
    </li>
  );
}
