/*
 * Builds the entries of a tab's menu and hands each choice to the matching tab operation, together
 * with the tab's name. Whether the menu is open follows from `tabContextMenu.tab` alone. The same
 * component serves both places: an archived tab can be restored where another can be archived.
 */
import { ArchiveIcon, ArchiveRestoreIcon, PencilIcon, Trash2Icon } from 'lucide-react';
import { useTranslation } from 'react-i18next';
import { PopoverMenu } from '../../../ui/PopoverMenu';
import type { TabOperations } from '../../state/useTabOperations';

type TabContextMenuProps = TabOperations & {
  isArchived?: boolean;
  /**
   * Changes only the wording of the restore entry. Restoring itself runs the same way for an empty
   * tab.
   */
  hasArchivedContents?: boolean;
};

/** The menu of a tab, on the board or in the archive. */
export function TabContextMenu({
  tabContextMenu: { tab, x, y, trigger },
  handleRenameTab,
  handleArchiveTab,
  handleRestoreTab,
  handleDeleteTab,
  closeTabContextMenu,
  isArchived = false,
  hasArchivedContents = true,
}: TabContextMenuProps) {
  const { t } = useTranslation();
  // The entries are built even while the menu is closed and `tab` is not set, but their handlers
  // need a string.
  const name = tab ?? '';
  return (
    <PopoverMenu
      open={Boolean(tab)}
      x={x}
      y={y}
      trigger={trigger}
      placement="above"
      role="group"
      label={t('pasteBoard.item.more')}
      onClose={closeTabContextMenu}
      items={[
        {
          id: 'rename',
          label: t('common.rename'),
          icon: <PencilIcon />,
          onSelect: () => handleRenameTab(name),
        },
        isArchived
          ? {
              id: 'restore',
              label: t(
                hasArchivedContents
                  ? 'pasteBoard.tabs.restoreTab'
                  : 'pasteBoard.tabs.restoreEmptyTab',
              ),
              icon: <ArchiveRestoreIcon />,
              onSelect: () => handleRestoreTab(name),
            }
          : {
              id: 'archive',
              label: t('common.archive'),
              icon: <ArchiveIcon />,
              // Archiving and deleting also get the event of the choice, unlike renaming and
              // restoring.
              onSelect: (event) => handleArchiveTab(event, name),
            },
        {
          id: 'delete',
          label: t('common.delete'),
          icon: <Trash2Icon />,
          danger: true,
          separatorBefore: true,
          onSelect: (event) => handleDeleteTab(event, name),
        },
      ]}
    />
  );
}
