/*
 * Tells the user why a link leads to no card and offers ways out: restore the card from the trash,
 * choose another one or turn the link into text. The outer component owns the dialog and the
 * focus, and the inner one derives the status and runs the chosen action. Every action reports
 * whether it succeeded; success closes the dialog, and failure leaves it open with an alert.
 * Choosing another card goes through a search, which hands back an id.
 */
import { XIcon } from 'lucide-react';
import { useId, useLayoutEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useAsyncStickyState } from '../../hooks/useAsyncStickyState';
import type { BoardItem } from '../../records/card/boardItem';
import { getReferenceAvailability } from '../../records/reference/resolveReference';
import { restoreBoardItemFromTrash } from '../../storage/board/restoreBoardItemFromTrash';
import { isCardEntry } from '../../storage/board/trashedCards';
import { useDeletionState } from '../../storage/useDeletionState';
import { Button } from '../../ui/Button';
import { Dialog } from '../../ui/Dialog';
import { ModuleHeaderButton } from '../../ui/ModuleHeaderButton';
import { TextField } from '../../ui/TextField';
import { idEquals } from '../../utils/taskIdentity';
import { keepTabInside } from '../keepTabInside';
import { ReferenceCandidateLabel } from '../list/ReferenceCandidateLabel';
import {
  VirtualReferenceList,
  type VirtualReferenceListHandle,
} from '../list/VirtualReferenceList';
import { useReferenceSearch } from '../search/useReferenceSearch';
import { useSteadySearch } from '../search/useSteadySearch';

export type RepairProps = {
  /** The id of the card to which the link leads. */
  id: string;
  title: string;
  /**
   * Serves twice: to tell whether the card is present and as the cards among which to search for a
   * replacement.
   */
  items: readonly BoardItem[];
  /**
   * Makes the link lead to another card, or replaces it by its label if the card is null. Returns
   * whether the new text was stored.
   */
  onRepair?: (item: BoardItem | null) => boolean;
  onClose: () => void;
};

/**
 * Says what happened to the card to which a link leads, and offers to restore it or to repair the link.
 */
export default function ReferenceRepairDialog({
  isOpen = true,
  ...props
}: RepairProps & { isOpen?: boolean }) {
  const headingId = useId();
  // The function that `rememberRow` returns is the cleanup, so it runs when `isOpen` turns false
  // or the dialog is unmounted.
  useLayoutEffect(() => (isOpen ? rememberRow() : undefined), [isOpen]);
  return (
    <Dialog
      isOpen={isOpen}
      onClose={props.onClose}
      aria-labelledby={headingId}
      data-reference-repair-dialog=""
      onKeyDown={(event) => keepTabInside(event, event.currentTarget)}
      className="sm:max-w-md"
    >
      <Repair headingId={headingId} {...props} />
    </Dialog>
  );
}

function Repair({
  headingId,
  id,
  title,
  items,
  onRepair,
  onClose,
}: RepairProps & { headingId: string }) {
  const { t } = useTranslation();
  const { trash, deleted } = useDeletionState();
  const [isSearching, setSearching] = useState(false);
  const [hasFailed, setFailed] = useState(false);
  // Worked out on each render, so the message changes if the card comes back while the dialog is
  // open.
  const status = getReferenceAvailability(id, items, trash, deleted);
  // A card may count as deleted without being in the trash. Restoring is therefore offered only if
  // its entry is found there. Other kinds of entries are ruled out before the content is compared.
  const isInTrash = trash.some((entry) => isCardEntry(entry) && idEquals(entry.content.id, id));

  // Closes the dialog only if the action returns true. False and an exception both end at the
  // alert, and the user can try again.
  const run = (action: () => boolean) => {
    try {
      if (action()) return onClose();
    } catch (error) {
      console.error('Could not repair a reference:', error);
    }
    setFailed(true);
  };

  // Without `onRepair` and without an entry in the trash there are no buttons, and the empty row
  // is hidden together with its margin.
  return (
    <>
      <header className="-mt-1 flex items-start gap-2">
        <h2
          id={headingId}
          className="ph-no-capture wrap-anywhere my-1 line-clamp-3 flex-1 font-semibold text-body"
        >
          {title}
        </h2>
        <ModuleHeaderButton
          autoFocus
          aria-label={t('common.close')}
          className="-me-2"
          onClick={onClose}
        >
          <XIcon />
        </ModuleHeaderButton>
      </header>
      <p className="mt-2 text-muted">{t(`pasteBoard.links.${MESSAGES[status]}`)}</p>
      {isSearching && onRepair && (
        <CardSearch
          items={items}
          onChoose={(chosen) => {
            // The search knows only ids, so the card is taken from the present list. If it has
            // vanished in the meantime, the action gives false and the alert appears.
            const item = items.find((item) => idEquals(item.id, chosen));
            run(() => item !== undefined && onRepair(item));
          }}
        />
      )}
      {hasFailed && (
        <p role="alert" className="mt-4 text-danger-ink text-note">
          {t('pasteBoard.links.repairError')}
        </p>
      )}
      <div className="mt-6 flex flex-wrap gap-2 *:grow empty:hidden">
        {status === 'deleted' && isInTrash && (
          <Button onClick={() => run(() => restoreBoardItemFromTrash(id))}>
            {t('common.restore')}
          </Button>
        )}
        {onRepair && (
          <>
            <Button
              look="plain"
              onClick={() => {
                // The alert of an earlier attempt would otherwise stand beside the new search.
                setSearching(true);
                setFailed(false);
              }}
            >
              {t('pasteBoard.links.replaceReference')}
            </Button>
            <Button look="plain" onClick={() => run(() => onRepair(null))}>
              {t('pasteBoard.links.convertToText')}
            </Button>
          </>
        )}
      </div>
    </>
  );
}

/**
 * Ends of the translation keys under `pasteBoard.links`, one for each status that the dialog can
 * show.
 */
const MESSAGES = {
  deleted: 'sourceDeleted',
  available: 'sourceRestored',
  missing: 'sourceMissing',
} as const;

type CardSearchProps = { items: readonly BoardItem[]; onChoose: (id: string) => void };

/**
 * Passes the typed text through the search and lists the matches, of which a press returns the
 * `sourceId`.
 */
function CardSearch({ items, onChoose }: CardSearchProps) {
  const { t } = useTranslation();
  const [query, setQuery] = useState('');
  const [archivedTabs] = useAsyncStickyState<object>([], 'nefo-pasteboard-archived-tabs');
  const search = useReferenceSearch(items, undefined, archivedTabs, query);
  // `pending` separates a search that is still going on from one without results, so that an empty
  // list isn't called "no matches" too early.
  const { matches, pending } = useSteadySearch(search);
  // Lets the text field move the focus into the list.
  const list = useRef<VirtualReferenceListHandle>(null);
  return (
    <>
      <TextField
        autoFocus
        label={<span className="sr-only">{t('pasteBoard.links.replaceReference')}</span>}
        placeholder={t('pasteBoard.links.search')}
        value={query}
        onChange={(event) => setQuery(event.target.value)}
        onKeyDown={(event) => {
          // The arrow leads from the field to the first match. Other keys keep their usual effect,
          // while the default of this one would move the text cursor.
          if (event.key !== 'ArrowDown') return;
          event.preventDefault();
          list.current?.focusIndex(0);
        }}
        className="mt-4"
      />
      {/* As high as a full list, so that the dialog keeps its size while the user types. */}
      <div className="mt-2 h-72">
        {!matches.length && (
          <p
            role="status"
            className={`px-3 py-3 text-muted text-note ${pending ? 'transition-opacity delay-300 starting:opacity-0' : ''}`}
          >
            {t(pending ? 'common.loading' : 'pasteBoard.links.noMatches')}
          </p>
        )}
        <VirtualReferenceList items={matches} ref={list}>
          {(candidate) => (
            <button
              type="button"
              className="flex size-full items-center rounded-control px-3 text-note -outline-offset-2 hover:bg-sunken"
              onClick={() => onChoose(candidate.sourceId)}
            >
              <ReferenceCandidateLabel item={candidate} />
            </button>
          )}
        </VirtualReferenceList>
      </div>
    </>
  );
}

/** Remembers the row of the pressed link. If the repair removed the link, the row gets the focus. */
function rememberRow() {
  const opener = document.activeElement;
  // Looked up now, because a link that has been taken out of the page no longer leads to its row.
  // Null if the link stands outside of such a row, and then no focus is set.
  const row = opener?.closest('[data-testid^="brain-dump-task-"]');
  // Waits for the running update to finish, so that the check below sees whether the link has
  // really left the page.
  return () =>
    queueMicrotask(() => {
      // A link that is still there, as after closing without a repair, needs no substitute.
      if (opener?.isConnected) return;
      // Takes the first button or input of the row, without scrolling the list to it.
      row?.querySelector<HTMLElement>('button, input')?.focus({ preventScroll: true });
    });
}
