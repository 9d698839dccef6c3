/*
 * Shows the button with the three dots, its menu, and whatever the caller opens from that same
 * button. The open state belongs to the caller, while the button's element is kept here, as both
 * popovers need it. An ordinary entry closes the menu and then acts; the clear button closes it
 * itself, after its success text.
 */
import { ArchiveRestoreIcon, EllipsisIcon, ImagesIcon, SlidersHorizontalIcon } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { openDataTab } from '../../../services/openDataTab';
import { ModuleHeaderButton, moduleToolClass } from '../../../ui/ModuleHeaderButton';
import { moveInMenu } from '../../../ui/moveInMenu';
import { Popover } from '../../../ui/Popover';
import { menuEntryClass } from '../../../ui/PopoverMenu';
import type { BoardState } from '../../useBoard';
import { ClearAllHoldButton } from './ClearAllHoldButton';

type BoardMoreMenuProps = Pick<BoardState['headerProps'], 'clearAll' | 'onOpenGallery'> & {
  open: boolean;
  setOpen: (isOpen: boolean) => void;
  /**
   * Called after the menu has closed.
   */
  onLayout: () => void;
  /** Renders what else opens from the menu's button. */
  children: (trigger: HTMLElement) => ReactNode;
};

export function BoardMoreMenu({
  open,
  setOpen,
  onLayout,
  onOpenGallery,
  clearAll,
  children,
}: BoardMoreMenuProps) {
  const { t } = useTranslation();
  // State rather than a ref, because the element's arrival has to cause another render: until then
  // neither popover can be shown.
  const [trigger, setTrigger] = useState<HTMLElement | null>(null);
  // Used when an entry is done, and gives the focus back to the button. The popover's own onClose
  // merely clears the flag.
  const close = () => {
    setOpen(false);
    trigger?.focus({ preventScroll: true });
  };
  const entry = (icon: ReactNode, label: string, act: () => void) => (
    <button
      type="button"
      role="menuitem"
      className={menuEntryClass()}
      onClick={() => {
        // Closing comes first, so that the focus it moves to the button cannot be taken from what
        // the action opens.
        close();
        act();
      }}
    >
      {icon}
      {label}
    </button>
  );

  // The gallery entry appears only with a handler for it. Clearing is prepared when the hold
  // starts, which fixes the cards it applies to. As onHoldStart is given, the hold button never
  // falls back on onClear here.
  return (
    <div className="flex">
      <ModuleHeaderButton
        ref={setTrigger}
        title={t('common.more')}
        aria-haspopup="menu"
        aria-expanded={open}
        active={open}
        className={moduleToolClass}
        onClick={() => setOpen(!open)}
      >
        <EllipsisIcon />
      </ModuleHeaderButton>
      {open && trigger && (
        <Popover
          role="menu"
          label={t('common.more')}
          trigger={trigger}
          onClose={() => setOpen(false)}
          onClick={(event) => event.stopPropagation()}
          onKeyDown={(event) => {
            // Elsewhere on the board, the Tab key selects the next tab.
            if (moveInMenu(event, event.currentTarget) || event.key === 'Tab') {
              event.stopPropagation();
            }
          }}
          className="min-w-44"
        >
          {entry(<SlidersHorizontalIcon />, t('pasteBoard.filters.layoutSettings'), onLayout)}
          {onOpenGallery && entry(<ImagesIcon />, t('pasteBoard.galleryMode'), onOpenGallery)}
          {entry(<ArchiveRestoreIcon />, t('data.keys.trash'), () => openDataTab('trash'))}
          <hr className="mx-2.5 my-1.5 border-line" />
          <ClearAllHoldButton
            role="menuitem"
            onHoldStart={() => clearAll('prepare')}
            onClear={() => clearAll(true)}
            onMenuClose={close}
          />
        </Popover>
      )}
      {trigger && children(trigger)}
    </div>
  );
}
