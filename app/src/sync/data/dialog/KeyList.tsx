/*
 * Filters the inspected keys by the sought text and draws a row for each key found. The pending
 * question about a deletion is held here, once for all rows and their entries, so asking about one
 * thing withdraws the question about another. The memo spares a new search while the props keep
 * their identity, which is why toggle should be a stable function.
 */
import { memo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { EmptyState } from '../../../ui/EmptyState';
import { searchStorage } from '../inspector/searchStorage';
import { getKeyLabel, type InspectedKey } from '../inspector/storageKeys';
import { KeyRow } from './KeyRow';

type KeyListProps = {
  keys: readonly InspectedKey[];
  sought: string;
  isTouch: boolean;
  toggle: (key: InspectedKey) => void;
};

export const KeyList = memo(function KeyList({ keys, sought, isTouch, toggle }: KeyListProps) {
  const { t } = useTranslation();
  /** What is to be deleted after a second press: a key, or a key and the name of an entry. */
  const [asked, ask] = useState<string | null>(null);
  const found = searchStorage(keys, sought, {
    // Users search by the translated name they see, so the label depends on the current language.
    getLabel: ({ key }) => getKeyLabel(key, t),
    looksInside: !isTouch,
  });
  if (!found.length) return <EmptyState title={t('data.storage.noData')} />;
  return (
    <ul className="divide-y divide-line overflow-clip rounded-inner border border-line bg-surface">
      {found.map((key) => (
        <KeyRow
          key={key.key}
          inspected={key}
          onToggle={() => toggle(key)}
          asked={asked}
          ask={ask}
        />
      ))}
    </ul>
  );
});
