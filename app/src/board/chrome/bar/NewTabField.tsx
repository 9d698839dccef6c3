import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useStableFunctions } from '../../../hooks/useStableFunctions';
import { leaveDrafts } from '../../../storage/drafts';
import type { TabOperations } from '../../state/useTabOperations';

type NewTabFieldProps = TabOperations & {
  activeTab: string;
  tabCounts: Record<string, number>;
  className: string;
};

/**
 * The field waits this long before it reacts to losing the focus, so that the press that took the focus
 * is handled first.
 */
const LEAVE_MS = 150;

export function NewTabField({
  newTabInputRef,
  newTabName,
  setNewTabName,
  confirmAddTab,
  setIsCreatingTab,
  activeTab,
  tabCounts,
  className,
}: NewTabFieldProps) {
  const { t } = useTranslation();
  const timer = useRef(0);
  const [openedIn, setOpenedIn] = useState(activeTab);
  const isLeft = activeTab !== openedIn;
  const name = newTabName.trim();
  const { leave } = useStableFunctions({
    leave() {
      // The new tab would take the place of another one that the user has chosen, or hide a card in which the
      // user already writes.
      const hasTurned = isLeft || Boolean(document.activeElement?.closest('[role=tab], article'));
      if (name) confirmAddTab(newTabName, !hasTurned);
      else setIsCreatingTab(false);
    },
  });
  useEffect(() => {
    if (!isLeft) return;
    leave();
    // The field is back if the new tab could not be stored.
    setOpenedIn(activeTab);
  }, [isLeft, activeTab, leave]);
  useEffect(() => {
    const hear = (event: Event) => {
      leave();
      // The name was put aside as a draft before.
      leaveDrafts(event);
    };
    window.addEventListener('pagehide', hear);
    return () => {
      window.removeEventListener('pagehide', hear);
      clearTimeout(timer.current);
    };
  }, [leave]);

  useLayoutEffect(
    () => () => {
      const field = newTabInputRef.current;
      if (!field?.matches(':focus')) return;
      // What is typed next is mostly the first card of the new tab.
      const board = field.closest('[data-board-media-surface]');
      board?.querySelector<HTMLElement>('[data-board-mention=boardInput]')?.focus();
    },
    [newTabInputRef],
  );

  // At once, or the caret would come back from the pressed tab.
  if (isLeft) return null;
  return (
    <input
      ref={newTabInputRef}
      value={newTabName}
      onChange={({ target }) => setNewTabName(target.value)}
      enterKeyHint="done"
      placeholder={t('pasteBoard.tabs.newTabPlaceholder')}
      aria-label={t('pasteBoard.tabs.newTabPlaceholder')}
      // A reload makes the tab of half its name, and the rest renames it.
      data-opener={name in tabCounts ? undefined : `rename ${name}`}
      onFocus={() => clearTimeout(timer.current)}
      onBlur={() => {
        timer.current = window.setTimeout(leave, LEAVE_MS);
      }}
      onKeyDown={(event) => {
        if (!/^(Enter|Tab|Escape)$/.test(event.key)) return;
        // The composer, which takes the focus, would take the key, too.
        event.preventDefault();
        if (event.key !== 'Escape') return confirmAddTab(newTabName);
        // Back to the button, as when a dialog closes: the user may have been writing before.
        (event.currentTarget.previousElementSibling as HTMLElement | null)?.focus();
        setIsCreatingTab(false);
      }}
      className={`ph-no-capture h-9 w-24 shrink-0 rounded-full border border-line bg-sunken px-3 text-ink text-note outline-none transition-[width] placeholder:text-muted focus:w-32 focus:border-faint any-pointer-coarse:h-11 coarse:text-base ${className}`}
    />
  );
}
