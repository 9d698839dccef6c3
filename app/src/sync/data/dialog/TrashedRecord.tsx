/*
 * Reads one entry of the trash, whatever shape it has, and shows its title, size, former list and
 * day of deletion, with a small picture for images. Each step has a fallback, so a damaged entry
 * still gets a row that can be recognised and deleted.
 */
import { useTranslation } from 'react-i18next';
import type { TrashEntry } from '../../../records/card/boardItem';
import { isStoragePath } from '../../../records/card/isStoragePath';
import { aShownText } from '../../../records/read/readFields';
import { readStored } from '../../../records/read/readStored';
import { TRASH_KEY } from '../../../storage/trash';
import { Badge } from '../../../ui/Badge';
import { dateOnlyFromDate, parseStoredDate } from '../../../utils/dateUtils';
import { getRecordTitle } from '../inspector/getRecordTitle';
import { getKeyLabel } from '../inspector/storageKeys';

/**
 * Compared with the length of the whole data URL in characters. In base64, 204,800 characters hold
 * about 150 KB of picture.
 */
const LARGE_IMAGE = 204_800;

/** An entry of the trash: the deleted record, its former list and the day of the deletion. */
export function TrashedRecord({ entry, size }: { entry: unknown; size: string }) {
  const { t } = useTranslation();
  // The reader takes a list, so the entry is wrapped in one. Nothing comes out if it can't be
  // read.
  const [readable] = readStored<readonly TrashEntry[]>(TRASH_KEY, [entry], []);
  // Without a readable entry, the raw entry itself is taken for the record.
  const { content: record = entry, sourceKey = 'unknown', deletedAt = '' } = readable ?? {};
  // Object() turns null or a plain text into an object, so that taking fields from it can't throw.
  const { type, text, content } = Object(record);
  const isImage = type === 'image';
  // Undefined lets getRecordTitle use its own fallback, the first 50 characters of the record as
  // text.
  const title = getRecordTitle(record, isImage ? t('data.storage.imageFile') : undefined);
  const day = dateOnlyFromDate(parseStoredDate(deletedAt)).replaceAll('-', '/');
  return (
    <>
      {isImage && typeof content === 'string' && <Thumbnail source={content} />}
      <span className="min-w-0 flex-1 py-1.5">
        <span className="flex items-baseline gap-3">
          <span
            title={isImage ? title : String(aShownText(text ?? content ?? title))}
            className="min-w-0 flex-1 truncate text-note"
          >
            {title}
          </span>
          <span className="text-hint text-muted tabular-nums">{size}</span>
        </span>
        <span className="mt-0.5 flex flex-wrap items-center gap-x-2 gap-y-0.5 text-hint text-muted tabular-nums">
          <Badge>{getKeyLabel(sourceKey, t)}</Badge>
          {day || '-'}
        </span>
      </span>
    </>
  );
}

function Thumbnail({ source }: { source: string }) {
  // A path in the cloud storage is no address that an image element could load, and a long data
  // URL would be costly to decode for so small a picture. Both get the placeholder.
  const isShown =
    !isStoragePath(source) && !(source.startsWith('data:') && source.length > LARGE_IMAGE);
  const className = 'size-8 shrink-0 rounded-lg bg-sunken object-cover';
  if (isShown)
    return (
      <img src={source} alt="" referrerPolicy="no-referrer" loading="lazy" className={className} />
    );
  return <span className={`grid place-items-center text-[10px] text-muted ${className}`}>IMG</span>;
}
