/*
 * Adds up the sizes of the inspected keys and shows them as a total, a coloured bar and a list
 * that can be searched. The keys, the progress of the count and the switch for opening a key come
 * from one hook. Until the progress reaches 100, a progress bar and its text stand in for the
 * total, the bar and the list, so no half-counted sums are seen. The search field works from the
 * start, and its text is applied once the list appears.
 */
import { useDeferredValue, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useTouchDevice } from '../../../hooks/useTouchDevice';
import { ProgressBar } from '../../../ui/ProgressBar';
import { SearchField } from '../../../ui/SearchField';
import { formatBytes } from '../inspector/formatBytes';
import { useInspectedKeys } from '../inspector/useInspectedKeys';
import { KeyList } from './KeyList';
import { getKeyColor } from './keyColors';

/** Shows what takes room on this device. Users can look into it and delete it. */
export function StorageTab({ isTrashOpen }: { isTrashOpen: boolean }) {
  const { t } = useTranslation();
  const isTouch = useTouchDevice();
  const { keys, progress, toggle } = useInspectedKeys(isTouch, isTrashOpen);
  const [text, setText] = useState('');
  // Deferred, so that a search through thousands of entries never holds up the next letter.
  const sought = useDeferredValue(text);
  // In bytes, and 0 without keys. The bar needs no percentages, since each size is the flex-grow
  // of its part: sizes of 3000 and 1000 take three quarters and one quarter of the width.
  const total = keys.reduce((sum, { size }) => sum + size, 0);
  const isCounted = progress === 100;
  // Serves twice during the count, as the label of the progress bar and as the text in place of
  // the list.
  const progressText = t('data.storage.loading', { progress });

  return (
    <>
      <div className="flex items-baseline justify-between gap-3">
        <h3 className="font-semibold text-body">{t('data.storage.title')}</h3>
        {isCounted && (
          <span className="text-muted text-note tabular-nums">
            {t('data.storage.total', { size: formatBytes(total) })}
          </span>
        )}
      </div>
      {isCounted ? (
        <div aria-hidden="true" className="mt-3 flex h-2 overflow-hidden rounded-full">
          {keys.map(({ key, size }) => (
            <span key={key} style={{ flexGrow: size }} className={getKeyColor(key)} />
          ))}
        </div>
      ) : (
        <ProgressBar label={progressText} value={progress} max={100} className="mt-3 h-2" />
      )}
      <SearchField
        value={text}
        onChange={setText}
        placeholder={t('data.storage.search')}
        className="my-4"
      />
      {isCounted ? (
        <KeyList keys={keys} sought={sought} isTouch={isTouch} toggle={toggle} />
      ) : (
        <p className="py-8 text-center text-muted text-note tabular-nums">{progressText}</p>
      )}
      <aside className="mt-4 rounded-inner bg-warning-soft p-4 text-note text-warning-ink">
        <h4 className="font-semibold">{t('data.storage.tips.title')}</h4>
        <p className="mt-1">{t('data.storage.tips.desc')}</p>
      </aside>
    </>
  );
}
