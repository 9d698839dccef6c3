/*
 * Turns the board's `modalState` into the dialog that belongs to it and connects the answers to
 * the card and tab operations. `BoardModals` remembers the last question that was open, and
 * `Question` picks the dialog and texts for its type. Moving cards has a dialog of its own, which
 * is rendered all the time and opened by `isOpen`. Nothing is renamed, archived or deleted here:
 * the callbacks do that.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Checkbox } from '../../../ui/Checkbox';
import { ConfirmDialog } from '../../../ui/ConfirmDialog';
import type { BoardDialogs } from '../../state/useBoardDialogs';
import type { CardOperations } from '../../state/useCardOperations';
import type { TabOperations } from '../../state/useTabOperations';
import { MoveToTabDialog } from './MoveToTabDialog';
import { PromptDialog } from './PromptDialog';

type BoardModalsProps = Pick<BoardDialogs, 'modalState' | 'closeModals'> &
  Pick<CardOperations, 'confirmDeleteSelected' | 'confirmDeleteItem'> &
  Pick<
    TabOperations,
    | 'confirmRenameTab'
    | 'confirmMoveToTab'
    | 'confirmDeleteTab'
    | 'confirmArchiveTab'
    | 'deleteTabWithContent'
    | 'setDeleteTabWithContent'
  > & { tabs: readonly string[] };

/** All questions that the board asks in dialogs. */
export function BoardModals({ modalState, tabs, ...props }: BoardModalsProps) {
  const { isOpen } = modalState;
  // The dialog still shows its question while it fades out.
  const [asked, ask] = useState(modalState);
  // Set while rendering, so the new question is there before anything is painted. A closed state
  // is not taken over, and the comparison ends the repetition once both are the same object.
  if (isOpen && asked !== modalState) ask(modalState);

  // The key gives each type of question a fresh component, so no state passes from one type to
  // another. For two questions of the same type in a row, the component stays mounted.
  return (
    <>
      {asked.type && asked.type !== 'moveTab' && (
        <Question key={asked.type} {...props} isOpen={isOpen} asked={asked} />
      )}
      <MoveToTabDialog
        isOpen={isOpen && asked.type === 'moveTab'}
        onClose={props.closeModals}
        onMove={props.confirmMoveToTab}
        tabs={tabs}
        itemCount={asked.type === 'moveTab' ? asked.data.count : 0}
      />
    </>
  );
}

type QuestionProps = Omit<BoardModalsProps, 'modalState' | 'tabs'> & {
  isOpen: boolean;
  /**
   * The last question that was open. It stays set after `isOpen` has become false.
   */
  asked: BoardModalsProps['modalState'];
};

function Question({ isOpen, asked, closeModals, ...props }: QuestionProps) {
  const { t } = useTranslation();
  // Cancelling closes the dialog and does nothing else.
  const frame = { isOpen, onCancel: closeModals };
  const deletion = { ...frame, isDanger: true, confirmText: t('common.delete') };
  switch (asked.type) {
    case 'renameTab':
      return (
        <PromptDialog
          {...frame}
          title={t('pasteBoard.tabs.renameTab')}
          tab={asked.data}
          placeholder={t('pasteBoard.tabs.newTabNamePlaceholder')}
          onConfirm={props.confirmRenameTab}
        />
      );
    // The question and its explanation are a single message, parted by an empty line.
    case 'archiveTab':
      return (
        <ConfirmDialog
          {...frame}
          title={t('pasteBoard.tabs.archiveTab')}
          message={`${t('pasteBoard.tabs.archiveTabConfirm', { name: asked.data })}\n\n${t('pasteBoard.tabs.archiveTabMessage')}`}
          confirmText={t('common.archive')}
          onConfirm={props.confirmArchiveTab}
        />
      );
    // The checkbox only switches the board's `deleteTabWithContent`. It is kept outside the
    // dialog, where the tab operations have it at hand.
    case 'deleteTab':
      return (
        <ConfirmDialog
          {...deletion}
          title={t('pasteBoard.tabs.deleteTab')}
          message={t('pasteBoard.tabs.deleteTabConfirm', { name: asked.data })}
          onConfirm={props.confirmDeleteTab}
        >
          <label className="-ms-1 flex cursor-pointer items-center gap-2">
            <Checkbox
              checked={props.deleteTabWithContent}
              onChange={() => props.setDeleteTabWithContent(!props.deleteTabWithContent)}
            />
            {t('pasteBoard.tabs.deleteWithContent')}
          </label>
        </ConfirmDialog>
      );
    // Both types ask the same question and differ in the count and in the callback.
    case 'deleteReferencedItem':
    case 'deleteSelected': {
      // Data of 4 for selected cards asks about 4, and missing data about 0. A referenced card is
      // a single one, so its `referenceCount` of, say, 3 is not used.
      const count = asked.type === 'deleteSelected' ? (asked.data ?? 0) : 1;
      return (
        <ConfirmDialog
          {...deletion}
          title={t('pasteBoard.actions.deleteItem')}
          message={t('pasteBoard.item.deleteSelectedConfirm', { count })}
          onConfirm={
            asked.type === 'deleteSelected' ? props.confirmDeleteSelected : props.confirmDeleteItem
          }
        />
      );
    }
    // No type, or `moveTab`, which the caller has already kept away.
    default:
      return null;
  }
}
