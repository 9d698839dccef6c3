import { useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { useHoverHint } from '../../../hooks/useHoverHint';
import { usePageLeave } from '../../../hooks/usePageLeave';
import { useTouchDevice } from '../../../hooks/useTouchDevice';
import type { TaskPartition } from '../../../records/task/task';
import { type DraftKey, readDraft, storeDraft } from '../../../storage/drafts';
import type { TaskListDrag } from '../../drag/taskListDrag';
import { PageDot } from './PageDot';
import { PageNameField } from './PageNameField';
import type { PageSetting } from './pageSettings';
import type { TaskPages } from './useTaskPages';

type PageDotsProps = {
  pages: TaskPages;
  isMaximized: boolean;
  drag: Partial<Pick<TaskListDrag, 'sourcePage' | 'targetPage'>>;
};

/** Only what the user has changed, as another window may change the rest meanwhile. */
type Renaming = { page: TaskPartition; change: Partial<PageSetting>; formerName: string };

/** Keeps a half-written name in case the page crashes. */
const draftKey = (page: TaskPartition): DraftKey => `nefo-brain-dump-page-name-draft:${page}`;

const DOUBLE_TAP_MS = 300;
/**
 * During a drag, the dots move apart. Those of the zones can still be hit where they stood before.
 * Nothing can be dropped on the one between them.
 */
const LARGE_TARGETS = "*:odd:after:content-['']";

/**
 * Shows only the dot of the current page. The others join it in the maximised list, and while the
 * user points at it, renames a page or drags a task.
 */
export function PageDots({
  pages: { page, pages, ...actions },
  isMaximized,
  drag: { sourcePage, targetPage },
}: PageDotsProps) {
  const isTouch = useTouchDevice();
  const [isOpened, setOpened] = useState(false);
  const [hint, hintNow, hintLater] = useHoverHint<TaskPartition>();
  const [renaming, setRenaming] = useState<Renaming | null>(null);
  const pill = useRef<HTMLDivElement>(null);
  const isOpen = Boolean(sourcePage || renaming) || isOpened || (!isTouch && isMaximized);
  const named = pages.find(({ id }) => id === (renaming?.page ?? hint));

  const finishRename = (isByKey: boolean) => {
    // Removes the field before the focus moves, because the field saves when it loses the focus.
    flushSync(() => setRenaming(null));
    setOpened(pill.current?.matches(':hover') ?? false);
    hintNow(null);
    if (isByKey) pill.current?.querySelector<HTMLElement>('[aria-current]')?.focus();
  };

  const store = () => {
    if (!renaming) return;
    const { page, change, formerName } = renaming;
    actions.renamePage(page, change, formerName);
    setRenaming({ ...renaming, formerName: change.name ?? formerName });
    storeDraft(draftKey(page), null);
  };
  usePageLeave(store);

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the dots are what is pressed.
    <div
      ref={pill}
      onFocus={({ target }) => target.matches(':focus-visible') && setOpened(true)}
      onBlur={({ currentTarget, relatedTarget }) => {
        if (renaming || currentTarget.contains(relatedTarget)) return;
        setOpened(!isTouch && currentTarget.matches(':hover'));
      }}
      onPointerEnter={({ pointerType }) => pointerType === 'mouse' && !isTouch && setOpened(true)}
      onPointerLeave={({ pointerType }) => {
        if (renaming || pointerType !== 'mouse') return;
        setOpened(false);
        hintNow(null);
      }}
      className="relative flex justify-center"
    >
      <div
        className={`flex h-8 items-center rounded-full px-2 transition-[gap] coarse:h-11 ${sourcePage ? `gap-5 ${LARGE_TARGETS}` : 'gap-2 coarse:gap-7'}`}
      >
        {pages.map((entry) => {
          const { id } = entry;
          if (!isOpen && id !== page) return null;
          const isRenamed = renaming?.page === id;
          const rename = () => {
            if (id === 'all' || isRenamed) return;
            const name = readDraft(draftKey(id));
            setRenaming({
              page: id,
              change: name === null ? {} : { name },
              formerName: entry.name,
            });
          };
          return (
            <PageDot
              key={id}
              page={isRenamed ? { ...entry, ...renaming.change } : entry}
              isCurrent={id === page}
              isOpen={isOpen}
              drag={id === targetPage ? 'target' : id === sourcePage ? 'source' : undefined}
              onPointerEnter={() => renaming || hintLater(id)}
              onPointerLeave={() => renaming || hintNow(null)}
              onClick={({ detail }) => {
                if (isTouch && !isOpen) return setOpened(true);
                // Hides the other dots only after the time of a double tap, so that the second tap
                // hits the same dot.
                if (isTouch) setTimeout(setOpened, DOUBLE_TAP_MS, false);
                if (id !== page) {
                  store();
                  setRenaming(null);
                  actions.setPage(id);
                }
                // There is no double click with the keyboard, whose presses have the detail 0.
                // Pressing the current page's dot renames the page instead.
                else if (detail === 0) rename();
              }}
              onDoubleClick={rename}
            />
          );
        })}
      </div>
      {named && !sourcePage && (
        <div className="absolute top-full z-(--layer-lifted) mt-1 rounded-control border border-line bg-raised px-3 py-1.5 text-note shadow-popover">
          {renaming ? (
            <PageNameField
              value={{ ...named, ...renaming.change }}
              onChange={(change) => {
                if (change.name !== undefined) storeDraft(draftKey(renaming.page), change.name);
                // Until the user changes the name, the field shows what another window makes of it.
                const formerName =
                  renaming.change.name === undefined ? named.name : renaming.formerName;
                const changes = { ...renaming.change, ...change };
                setRenaming({ ...renaming, change: changes, formerName });
              }}
              onSave={(isBlur) => {
                store();
                finishRename(!isBlur);
              }}
              onCancel={() => {
                storeDraft(draftKey(renaming.page), null);
                finishRename(true);
              }}
            />
          ) : (
            <span className="block max-w-60 truncate">{named.name}</span>
          )}
        </div>
      )}
    </div>
  );
}
