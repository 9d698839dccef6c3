/*
 * Lists the changes of one release in groups, with the badges of a group beside its texts, or
 * above them where the list is narrow. The grouping and its order come from groupChangelogItems,
 * and EmphasizedText renders each single text. A group without badges gets no badge column, so its
 * texts take the full width.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import type { ReleaseNoteItem } from '../../records/releaseNotes';
import { EmphasizedText } from './EmphasizedText';
import { groupChangelogItems, RELEASE_ITEM_TYPES } from './groupChangelogItems';

type ChangelogItemListProps = {
  items: readonly ReleaseNoteItem[];
  macLabel: string;
  emphasize?: boolean;
};

export function ChangelogItemList({ items, macLabel, emphasize }: ChangelogItemListProps) {
  const { t } = useTranslation();
  // One width serves the whole list, so that the texts line up. A single item with a module is
  // enough to widen the column for all groups.
  const labelWidth = items.some(({ module }) => module)
    ? '@min-[24rem]/changes:w-36'
    : '@min-[24rem]/changes:w-24';
  return (
    <ul className="@container/changes space-y-5">
      {groupChangelogItems(items).map(({ key, type, module, platform, items }) => {
        // This is false for a missing or unknown type, so that no translation is looked up for it.
        // The module stands in the same badge and is left out too: type "other" with module
        // "Board" shows neither.
        const kind = RELEASE_ITEM_TYPES.includes(type) && type;
        return (
          <li key={key} className="gap-3 @min-[24rem]/changes:flex">
            {(kind || platform === 'mac') && (
              <div
                className={`mb-2 flex shrink-0 flex-wrap items-start gap-1.5 self-start @min-[24rem]/changes:mb-0 ${labelWidth}`}
              >
                {kind && (
                  <Mark>
                    {[t(`common.changelogTypes.${kind}`), module].filter(Boolean).join(' · ')}
                  </Mark>
                )}
                {platform === 'mac' && <Mark>{macLabel}</Mark>}
              </div>
            )}
            <ul className="min-w-0 flex-1 space-y-3">
              {items.map((item) => (
                <li key={item.text} className="leading-6 wrap-anywhere">
                  <EmphasizedText item={item} emphasize={emphasize} />
                </li>
              ))}
            </ul>
          </li>
        );
      })}
    </ul>
  );
}

function Mark({ children }: { children: ReactNode }) {
  return (
    <span className="rounded-md border border-slate-500/60 px-1.5 py-0.5 font-medium text-hint text-slate-600 dark:text-slate-300">
      {children}
    </span>
  );
}
