/*
 * Turns an address in a text into a chip for the card it leads to. The address gives an id, and
 * the id is looked up among the cards of the context. A card that is found opens in a preview.
 * Without one, the press opens the repair dialog, unless the address belongs to another local
 * program and becomes an ordinary link.
 */
import { type MouseEvent, useContext, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { cardsById } from '../../records/card/boardItem';
import { getBoardItemTitle } from '../../records/card/boardItemTitle';
import {
  isOtherLocalAddress,
  parseBoardReferenceUrl,
} from '../../records/reference/referenceLinks';
import { getReferenceAvailability } from '../../records/reference/resolveReference';
import { buildBoardPermalink } from '../../records/reference/tavrin-permalinks';
import { lazyWithRetry } from '../../services/lazyWithRetry';
import { openBoardItemPreview } from '../../services/referencePreviews';
import { useDeletionState } from '../../storage/useDeletionState';
import { BoardItemsContext } from '../BoardItemsContext';
import { LocalAddressLink } from './LocalAddressLink';
import { ReferenceChip } from './ReferenceChip';
import type { RepairProps } from './ReferenceRepairDialog';

type BoardReferenceLinkProps = {
  /** Any of the addresses that lead to a card. */
  href: string;
  /** The title to show if the card isn't on this device. */
  fallbackTitle?: string;
  iconOnly?: boolean;
  /**
   * Handed on to the dialog, which without it can neither replace the link nor turn it into text.
   */
  onRepair?: RepairProps['onRepair'];
};

const ReferenceRepairDialog = lazyWithRetry(
  () => import('./ReferenceRepairDialog'),
  'reference-repair',
  null,
);

/**
 * A link to a card, with the card's present title. If the card is gone, a press opens a dialog that can
 * repair the link.
 */
export function BoardReferenceLink({
  href,
  fallbackTitle,
  iconOnly = false,
  onRepair,
}: BoardReferenceLinkProps) {
  const { t } = useTranslation();
  // Outside of a provider the list is empty, so each card would count as missing.
  const items = useContext(BoardItemsContext);
  // Undefined until the dialog is first opened. Until then its code isn't loaded.
  const [isRepairing, setRepairing] = useState<boolean>();
  const id = parseBoardReferenceUrl(href) ?? '';
  const item = cardsById(items).get(id);
  // An empty fallback title counts as none, hence `||` and not `??`.
  const title = getBoardItemTitle(item, fallbackTitle || t('pasteBoard.links.unavailable'));

  // Serves both the click and the press of the middle button. Without a card, the browser must not
  // follow the address, and the row around the link must not react to the press.
  const open = (event: MouseEvent) => {
    if (item) return openBoardItemPreview(event, id);
    event.preventDefault();
    event.stopPropagation();
    setRepairing(true);
  };

  // Asked only if no card was found, so an id that is known here wins over the check of the
  // address.
  if (!item && isOtherLocalAddress(href)) {
    return <LocalAddressLink href={href}>{fallbackTitle || href}</LocalAddressLink>;
  }
  // Once opened, the dialog stays mounted and closes through `isOpen`, since `isRepairing` goes
  // from undefined to true and then only between true and false.
  return (
    <>
      <ReferenceChip
        kind="board"
        title={title}
        note={item ? item.archivedAt && t('pasteBoard.tabs.archived') : <MissingNote id={id} />}
        iconOnly={iconOnly}
        href={buildBoardPermalink(id)}
        aria-label={iconOnly ? title : undefined}
        onClick={open}
        onAuxClick={(event) => event.button === 1 && open(event)}
      />
      {isRepairing !== undefined && (
        <ReferenceRepairDialog
          isOpen={isRepairing}
          id={id}
          title={title}
          items={items}
          onRepair={onRepair}
          onClose={() => setRepairing(false)}
        />
      )}
    </>
  );
}

/**
 * A component of its own, so that only chips without a card read the trash and the deletions.
 */
function MissingNote({ id }: { id: string }) {
  const { t } = useTranslation();
  const { trash, deleted } = useDeletionState();
  // The list of cards is left empty because the card is already known to be absent from it.
  const isDeleted = getReferenceAvailability(id, [], trash, deleted) === 'deleted';
  return t(`pasteBoard.links.${isDeleted ? 'contentDeleted' : 'contentUnavailable'}`);
}
