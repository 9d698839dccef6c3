/*
 * Lists the thoughts of the library, deletes one at a press and offers to undo that in a toast. A
 * deletion is handed to setThoughts at once, while the thought and its place are kept in local
 * state for the undo. Both ways pass on a complete new list and leave the old array untouched. The
 * memo only helps while the two props keep their identity between renders.
 */
import { ArrowRightIcon, Trash2Icon } from 'lucide-react';
import { memo, useId, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { ReframerThought } from '../../../records/reframer/reframerThought';
import { EmptyState } from '../../../ui/EmptyState';
import { ModuleHeaderButton } from '../../../ui/ModuleHeaderButton';
import { Toast } from '../../../ui/Toast';
import type { Library } from './ReframerLibraryModal';

/** Memoised, so that typing in the fields above does not draw the whole list for each key. */
export const ThoughtList = memo(function ThoughtList({ thoughts, setThoughts }: Library) {
  const { t } = useTranslation();
  const id = useId();
  // Holds one deletion. The next one replaces it, so the toast can only bring back the latest.
  const [deleted, setDeleted] = useState<{ at: number; thought: ReframerThought } | null>(null);

  const remove = (thought: ReframerThought) => {
    // The place has to be read from the list that still holds the thought. indexOf compares by
    // identity, so the argument must be an object of this very list.
    setDeleted({ at: thoughts.indexOf(thought), thought });
    setThoughts(thoughts.filter((one) => one.id !== thought.id));
  };
  // Inserts into the list as it is at the time of the undo, so other changes made since then stay.
  // A thought deleted from index 2 pushes the one now at 2 down to 3. If the list has become
  // shorter than the index, toSpliced appends the thought.
  const restore = ({ at, thought }: NonNullable<typeof deleted>) =>
    setThoughts(thoughts.toSpliced(at, 0, thought));

  return (
    <section aria-labelledby={id} className="mt-6">
      <h3 id={id} className="flex items-baseline gap-2 font-semibold text-body">
        {t('reframer.myLibrary')}
        <span className="font-normal text-muted text-note tabular-nums">{thoughts.length}</span>
      </h3>
      {!thoughts.length && <EmptyState title={t('reframer.emptyState')} />}
      <ul className="mt-2 divide-y divide-line">
        {thoughts.map((thought, at) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: copies of one preset share their id.
          <li key={at} className="hover-area flex items-start gap-2 py-3">
            <div className="ph-no-capture min-w-0 grow wrap-anywhere">
              <p>
                <s className="text-muted">{thought.neg}</s>
                <ArrowRightIcon
                  aria-hidden
                  className="mx-2 inline size-3.5 align-[-2px] text-faint"
                />
                {thought.pos}
              </p>
              <p className="mt-1 flex flex-wrap gap-x-3 text-hint text-muted">
                {thought.tags.map((tag, at) => (
                  // biome-ignore lint/suspicious/noArrayIndexKey: older records may repeat a tag.
                  <span key={at}>{tag}</span>
                ))}
              </p>
            </div>
            <ModuleHeaderButton
              tone="danger"
              title={t('common.delete')}
              aria-label={`${t('common.delete')}: ${thought.neg}`}
              className="quiet"
              // The next thought moves into this row, and a double click would delete it as well.
              onClick={({ detail }) => detail > 1 || remove(thought)}
            >
              <Trash2Icon />
            </ModuleHeaderButton>
          </li>
        ))}
      </ul>
      {deleted && (
        <Toast
          message={t('reframer.deleted', { text: deleted.thought.neg })}
          onUndo={() => restore(deleted)}
          onClose={() => setDeleted(null)}
        />
      )}
    </section>
  );
});
