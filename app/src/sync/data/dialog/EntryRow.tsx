/*
 * Draws one stored entry with its title, size and actions. Trash entries get their own display and
 * a restore button, which hides while the row asks about deletion. Both actions look the entry up
 * again in storage when they run, since the drawn list may be out of date by then.
 */
import { FileTextIcon, ImageIcon, Undo2Icon } from 'lucide-react';
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { readText } from '../../../storage/storedText';
import { TRASH_KEY } from '../../../storage/trash';
import { focusNeighbour } from '../../../ui/focusNeighbour';
import { ModuleHeaderButton } from '../../../ui/ModuleHeaderButton';
import { BOARD_KEY } from '../../../utils/boardSync';
import { deleteInspectedEntries } from '../inspector/deleteInspectedEntries';
import { formatBytes } from '../inspector/formatBytes';
import { getRecordTitle } from '../inspector/getRecordTitle';
import {
  getEntryName,
  getInspectedRecord,
  type InspectedEntry,
  parseInspectedValue,
} from '../inspector/parseInspectedValue';
import { writeShort } from '../inspector/searchStorage';
import type { StorageKey } from '../inspector/storageKeys';
import { restoreTrashEntry } from '../inspector/trashOperations';
import { DeleteButton } from './DeleteButton';
import { TrashedRecord } from './TrashedRecord';

type EntryRowProps = {
  storageKey: StorageKey;
  entry: InspectedEntry;
  /** The name of this row's question. Of all rows, only one asks at a time. */
  question: string;
  isAsked: boolean;
  ask: (question: string | null) => void;
};

/**
 * When the open question moves, only the rows whose isAsked changes need to draw again. This holds
 * as long as the parent passes the same entry objects and the same ask function.
 */
export const EntryRow = memo(function EntryRow(props: EntryRowProps) {
  const { storageKey, entry, question, isAsked, ask } = props;
  const { t } = useTranslation();
  const record = getInspectedRecord(entry);
  const isTrash = storageKey === TRASH_KEY;
  // A record may be plain text or null. Object() wraps either one, so that reading type gives
  // undefined instead of throwing.
  const isImage = Object(record).type === 'image';
  const size = formatBytes(entry._size);
  return (
    <li className="hover-area flex min-h-11 items-center gap-2 ps-4 pe-2 hover:bg-sunken">
      {isTrash ? (
        <TrashedRecord entry={record} size={size} />
      ) : (
        <>
          <span className="grid size-4 shrink-0 place-items-center text-muted [&_svg]:size-4">
            {storageKey !== BOARD_KEY && <span className="size-1.5 rounded-full bg-faint" />}
            {storageKey === BOARD_KEY && (isImage ? <ImageIcon /> : <FileTextIcon />)}
          </span>
          <span
            title={writeShort(record)}
            // Whoever looks for words in an unreadable text needs to see all of it.
            className={`min-w-0 flex-1 text-note ${typeof record === 'string' ? 'my-2 max-h-60 overflow-y-auto wrap-anywhere' : 'truncate'}`}
          >
            {getRecordTitle(record, isImage ? t('data.storage.imageFile') : undefined)}
          </span>
          <span className="text-hint text-muted tabular-nums">{size}</span>
        </>
      )}
      <span className="flex shrink-0">
        {isTrash && !isAsked && (
          <ModuleHeaderButton
            title={t('data.storage.restore')}
            onClick={({ currentTarget }) => {
              // Focus moves first, while this button is still in the document. Restoring can
              // remove the row, and the keyboard position would be lost with it.
              focusNeighbour(currentTarget);
              // An entry that is gone gives an empty list, so nothing is restored. Note that
              // forEach also passes the position and the array, which would fill any further
              // parameters of restoreTrashEntry.
              findEntry(storageKey, entry).forEach(restoreTrashEntry);
            }}
          >
            <Undo2Icon />
            <span className="max-sm:hidden">{t('data.storage.restore')}</span>
          </ModuleHeaderButton>
        )}
        <DeleteButton
          title={isTrash ? t('data.storage.permanentDelete') : t('data.storage.delete')}
          isQuiet={!isTrash}
          isAsked={isAsked}
          ask={(isAsked) => ask(isAsked ? question : null)}
          onDelete={() => deleteInspectedEntries(storageKey, findEntry(storageKey, entry))}
        />
      </span>
    </li>
  );
});

/** Finds the entry in the stored list, which another window may have changed since it was drawn. */
function findEntry(key: StorageKey, entry: InspectedEntry): number[] {
  // Matches by name because indexes shift. If the entry was drawn with index 3 and another window
  // has since removed one before it, the fresh parse finds the same name with index 2, and the
  // action hits the right record. Should two entries share a name, the first one is taken.
  const name = getEntryName(entry);
  const found = parseInspectedValue(key, readText(key)).find((one) => getEntryName(one) === name);
  return found ? [found._originalIndex] : [];
}
