import { FileTextIcon, ImageIcon, Undo2Icon } from 'lucide-react';
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import type { TrashEntry } from '../../../records/card/boardItem';
import { TRASH_KEY } from '../../../storage/trash';
import { focusNeighbour } from '../../../ui/focusNeighbour';
import { ModuleHeaderButton } from '../../../ui/ModuleHeaderButton';
import { BOARD_KEY } from '../../../utils/boardSync';
import { formatBytes } from '../inspector/formatBytes';
import { getByteLength } from '../inspector/getByteLength';
import { getRecordTitle } from '../inspector/getRecordTitle';
import { moveEntryToTrash } from '../inspector/moveEntryToTrash';
import type { InspectedEntry } from '../inspector/readInspectedEntries';
import { writeShort } from '../inspector/searchStorage';
import type { StorageKey } from '../inspector/storageKeys';
import { deleteTrashEntryPermanently, restoreTrashEntry } from '../inspector/trashOperations';
import { DeleteButton } from './DeleteButton';
import { TrashedRecord } from './TrashedRecord';

type EntryRowProps = {
  storageKey: StorageKey;
  entry: InspectedEntry;
  /** Names this row's question among all that may be asked. */
  question: string;
  isAsked: boolean;
  ask: (question: string | null) => void;
};

export const EntryRow = memo(function EntryRow(props: EntryRowProps) {
  const { storageKey, entry, question, isAsked, ask } = props;
  const { t } = useTranslation();
  const { id, record } = entry;
  const isTrash = storageKey === TRASH_KEY;
  const isImage = Object(record).type === 'image';
  const size = formatBytes(getByteLength(JSON.stringify(record)));
  return (
    <li className="hover-area flex min-h-11 items-center gap-2 ps-4 pe-2 hover:bg-sunken">
      {isTrash ? (
        <TrashedRecord entry={record as TrashEntry} size={size} />
      ) : (
        <>
          <span className="grid size-4 shrink-0 place-items-center text-muted [&_svg]:size-4">
            {storageKey !== BOARD_KEY && <span className="size-1.5 rounded-full bg-faint" />}
            {storageKey === BOARD_KEY && (isImage ? <ImageIcon /> : <FileTextIcon />)}
          </span>
          <span title={writeShort(record)} className="min-w-0 flex-1 truncate text-note">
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
              focusNeighbour(currentTarget);
              restoreTrashEntry(id);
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
          onDelete={() => {
            if (isTrash) deleteTrashEntryPermanently(id);
            else moveEntryToTrash(storageKey, id);
          }}
        />
      </span>
    </li>
  );
});
