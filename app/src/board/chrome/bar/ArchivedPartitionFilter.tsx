/*
 * Counts the archived cards by the tab they come from and draws one tab button for each, after a
 * first one for the whole archive. The choice is not kept here: a click goes out through
 * `onChange` and comes back as `value`.
 */
import { type SyntheticEvent, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { isItemInArchive } from '../../../records/card/boardArchive';
import type { BoardItem } from '../../../records/card/boardItem';
import { getItemPartition } from '../../../records/card/itemPartition';
import { BoardTabButton, ManageTabButton } from './BoardTabButton';
import { TabStripScroller } from './TabStripScroller';

type ArchivedPartitionFilterProps = {
  /**
   * May hold cards outside the archive; the count skips them.
   */
  items: readonly BoardItem[];
  archivedPartitions?: readonly string[];
  /**
   * The tabs that still exist, archived or not; only these offer a menu.
   */
  availablePartitions?: readonly string[];
  /**
   * The part of the archive that is shown: null for all of it, the empty text for cards without a
   * tab.
   */
  value: string | null;
  onChange: (value: string | null) => void;
  onPartitionMenu: (event: SyntheticEvent, partition: string) => void;
};

/** The tabs from which the archived cards come, to filter the archive by. */
export function ArchivedPartitionFilter({
  items,
  archivedPartitions = NONE,
  availablePartitions = NONE,
  value,
  onChange,
  onPartitionMenu,
}: ArchivedPartitionFilterProps) {
  const { t } = useTranslation();
  const counts = useMemo(() => {
    // Archived tabs come first and show even with no cards; other names follow in the order of
    // their cards. With the tabs "Empty" and "Old" and cards from "Old" and "Gone", the result is
    // Empty 0, Old 1, Gone 1.
    const found = new Map(archivedPartitions.map((name) => [name, 0]));
    for (const item of items) {
      if (!isItemInArchive(item, archivedPartitions)) continue;
      // Cards without a tab share the empty name, which is a choice of its own, unlike null for
      // all.
      const name = getItemPartition(item) ?? '';
      found.set(name, (found.get(name) ?? 0) + 1);
    }
    return [...found];
  }, [items, archivedPartitions]);
  // A tab that was deleted since its cards were archived has no menu.
  const hasMenu = (name: string | null) => name !== null && availablePartitions.includes(name);

  return (
    <section
      aria-label={t('pasteBoard.tabs.archived')}
      className="-my-0.5 flex min-w-0 flex-1 basis-0 items-center gap-1"
    >
      <TabStripScroller
        activeKey={value}
        role="tablist"
        aria-label={t('pasteBoard.item.filterArchivedPartition')}
      >
        <BoardTabButton
          showCount
          label={t('pasteBoard.tabs.all')}
          count={counts.reduce((sum, [, count]) => sum + count, 0)}
          active={value === null}
          onClick={() => onChange(null)}
        />
        {counts.map(([name, count]) => (
          <BoardTabButton
            key={name}
            showCount
            label={name || t('pasteBoard.item.unpartitioned')}
            count={count}
            active={value === name}
            onClick={() => onChange(name)}
            onContextMenu={(event) => hasMenu(name) && onPartitionMenu(event, name)}
          />
        ))}
      </TabStripScroller>
      {value !== null && hasMenu(value) && (
        <ManageTabButton
          label={t('pasteBoard.item.manageArchivedPartition', { partition: value })}
          onClick={(event) => onPartitionMenu(event, value)}
        />
      )}
    </section>
  );
}

/**
 * One constant for both defaults: a new array on each render would make the memo count again every
 * time.
 */
const NONE: never[] = [];
