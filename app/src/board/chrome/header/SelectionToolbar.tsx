/*
 * Renders the row of buttons shown while board cards are being selected: toggle all, copy, move,
 * delete and leave. It keeps no state. The selection and the handlers come in through the props,
 * and what it derives from them are the two edge cases, nothing selected and everything selected.
 * The first disables copy, move and delete, while the toggle and the exit button stay usable in
 * both.
 */
import { FolderInputIcon, SquareCheckIcon, SquareIcon, Trash2Icon } from 'lucide-react';
import { useTranslation } from 'react-i18next';
import { CopyStatusIcon } from '../../../ui/CopyStatusIcon';
import { ModuleHeaderButton, moduleToolClass } from '../../../ui/ModuleHeaderButton';
import type { BoardState } from '../../useBoard';

type SelectionToolbarProps = BoardState['headerProps'] & {
  /** Whether there is room for labels beside the icons. */
  expanded?: boolean;
};

export function SelectionToolbar({
  selectedItems,
  sortedItemsLength,
  selectAll,
  copySelected,
  copySucceeded,
  moveSelectedToTab,
  deleteSelected,
  onExitSelectMode,
  expanded = false,
}: SelectionToolbarProps) {
  const { t } = useTranslation();
  // Only the counts are compared, so 3 selected of 3 cards is "all" and 2 of 3 is not. The check
  // for more than zero matters in an empty view, where 0 equals 0 and the button would otherwise
  // offer to deselect.
  const isAllSelected = sortedItemsLength > 0 && selectedItems.size === sortedItemsLength;
  // Both labels belong to one button with one handler, so `selectAll` receives the press in either
  // state.
  const selectLabel = t(`pasteBoard.actions.${isAllSelected ? 'deselectAll' : 'selectAll'}`);
  const isNoneSelected = selectedItems.size === 0;
  const look = expanded ? 'md:[&_svg]:size-5' : moduleToolClass;
  // Yields `false` when not expanded, which React renders as nothing. Even when expanded the word
  // is hidden below the `md` breakpoint, so the buttons keep their `title` as well.
  const word = (text: string) => expanded && <span className="max-md:hidden">{text}</span>;

  return (
    <>
      <ModuleHeaderButton
        className={look}
        title={selectLabel}
        aria-pressed={isAllSelected}
        onClick={selectAll}
      >
        {isAllSelected ? <SquareCheckIcon /> : <SquareIcon />}
        {word(selectLabel)}
      </ModuleHeaderButton>
      <ModuleHeaderButton
        className={look}
        title={t('pasteBoard.actions.copySelected')}
        disabled={isNoneSelected}
        onClick={copySelected}
      >
        <CopyStatusIcon
          success={copySucceeded}
          className={expanded ? 'size-4 md:size-5' : 'size-4'}
        />
        {word(t('common.copy'))}
      </ModuleHeaderButton>
      <ModuleHeaderButton
        className={look}
        title={t('pasteBoard.actions.moveToTab')}
        disabled={isNoneSelected}
        onClick={moveSelectedToTab}
      >
        <FolderInputIcon />
        {word(t('common.move'))}
      </ModuleHeaderButton>
      <ModuleHeaderButton
        className={look}
        tone="danger"
        title={t('pasteBoard.actions.deleteSelected')}
        disabled={isNoneSelected}
        onClick={deleteSelected}
      >
        <Trash2Icon />
        {word(t('common.delete'))}
      </ModuleHeaderButton>
      <span className="mx-1 my-auto hidden h-4 w-px bg-line-strong md:block" />
      <ModuleHeaderButton className="font-semibold text-ink" onClick={onExitSelectMode}>
        {t('common.done')}
      </ModuleHeaderButton>
    </>
  );
}
