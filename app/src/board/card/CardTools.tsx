/*
 * Shows the buttons in a card's corner, which depend on its mode: expanding the editor while
 * editing, a selection mark in select mode, otherwise copying and the menu. Editing takes
 * precedence over selecting. The component also runs the refresh of a link for the menu, so a
 * running update is still tracked after the menu has closed.
 */
import { CheckIcon, EllipsisIcon, Maximize2Icon, Minimize2Icon } from 'lucide-react';
import { type MouseEvent, useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { getBoardItemText } from '../../records/card/getBoardItemText';
import type { LinkFacts } from '../../records/card/linkFacts';
import { CopyStatusIcon } from '../../ui/CopyStatusIcon';
import type { BoardCardProps } from '../cardProps';
import { CardMenu } from './CardMenu';
import type { ExpandedEditor } from './useExpandedEditor';

type CardToolsProps = {
  card: BoardCardProps;
  facts: LinkFacts;
  editor: ExpandedEditor;
  onEdit: (event: MouseEvent) => void;
  onReloadEmbed: () => void;
};

/** The buttons in the corner of a card. */
export function CardTools({ card, facts, editor, onEdit, onReloadEmbed }: CardToolsProps) {
  const { t } = useTranslation();
  const { item, isEditing, isSelectMode } = card;
  const menuButton = useRef<HTMLButtonElement>(null);
  const [isMenuOpen, setMenuOpen] = useState(false);
  /** The card's text at the start of the running update of its link. */
  const underway = useRef<{ content: string }>(null);

  // The component stays mounted when the mode changes and merely returns other buttons. Without
  // this reset, the menu would be open again after editing or selecting.
  useEffect(() => {
    if (isEditing || isSelectMode) setMenuOpen(false);
  }, [isEditing, isSelectMode]);

  const refresh = async () => {
    // A second press for the same text is ignored, even before the board reports the update as
    // running. If the text has changed meanwhile, a new update may start.
    if (card.isRefreshingMetadata || underway.current?.content === item.content) return;
    // A new object for each run, so that runs can be told apart by identity.
    const own = { content: item.content };
    underway.current = own;
    // The player reloads at once, without waiting for the metadata. Offline, the one already
    // loaded is kept.
    if (facts.audioEmbed?.provider === 'Spotify' && navigator.onLine) onReloadEmbed();
    try {
      await card.onRefreshMetadata(item.id);
    } catch {
      // The card's `metadataRefreshState` tells the user what went wrong.
    }
    // Only the latest run may clear the mark. If the text changes from A to B and B's update
    // starts before A's ends, the end of A leaves B's mark in place.
    if (underway.current === own) underway.current = null;
  };

  if (isEditing) {
    // An editor that cannot expand needs no button at all.
    if (!editor.canExpand) return null;
    const Icon = editor.isExpanded ? Minimize2Icon : Maximize2Icon;
    const label = t(`pasteBoard.item.${editor.isExpanded ? 'collapse' : 'expand'}`);
    return (
      <button
        type="button"
        title={label}
        aria-label={label}
        aria-expanded={editor.isExpanded}
        // Keeps the focus in the text field: when the field loses it, the card is saved and closed.
        onMouseDown={(event) => event.preventDefault()}
        onClick={editor.toggle}
        className={BUTTON}
      >
        <Icon />
      </button>
    );
  }

  if (isSelectMode) {
    const { isSelected } = card;
    return (
      <button
        type="button"
        title={t(`pasteBoard.item.${isSelected ? 'deselect' : 'select'}`)}
        aria-pressed={isSelected}
        onClick={(event) => {
          // Keeps the click from also reaching the handlers of the surrounding card.
          event.stopPropagation();
          card.onToggleSelect(item.id);
        }}
        className={`touch-target press grid size-6 shrink-0 place-items-center rounded-full border font-semibold text-[11px] tabular-nums ${
          isSelected ? 'border-accent bg-accent-ink text-page' : 'border-faint'
        }`}
      >
        {isSelected ? (
          (card.selectionOrder ?? <CheckIcon className="size-3.5" />)
        ) : (
          <span className="sr-only">{t('pasteBoard.item.select')}</span>
        )}
      </button>
    );
  }

  const copy = (event: MouseEvent) => {
    event.stopPropagation();
    // The note is copied along unless the card says otherwise.
    const text = getBoardItemText(item, card.copyWithNote ?? true);
    // The id as a string is also the key for the success icon. The menu's link entry uses `link:5`
    // where this button uses `5`, so only the icon of the button that was pressed changes.
    card.onCopyToClipboard(text, String(item.id), item.type);
  };
  // The menu needs its button as an element, and the ref is empty during the first render. By the
  // time a click has opened the menu, it is set.
  return (
    <div className={`-me-1.5 flex shrink-0 ${card.isDetail ? '' : 'quiet'}`}>
      <button
        type="button"
        title={t('pasteBoard.item.copy')}
        aria-label={t('pasteBoard.item.copy')}
        onClick={copy}
        className={BUTTON}
      >
        <CopyStatusIcon success={card.copySuccessId === String(item.id)} />
      </button>
      <button
        ref={menuButton}
        type="button"
        data-board-item-menu
        title={t('pasteBoard.item.more')}
        aria-label={t('pasteBoard.item.more')}
        aria-haspopup="menu"
        aria-expanded={isMenuOpen}
        onClick={(event) => {
          event.stopPropagation();
          setMenuOpen(!isMenuOpen);
        }}
        className={BUTTON}
      >
        <EllipsisIcon />
      </button>
      {isMenuOpen && menuButton.current && (
        <CardMenu
          card={card}
          facts={facts}
          trigger={menuButton.current}
          onClose={() => setMenuOpen(false)}
          onEdit={onEdit}
          onRefresh={refresh}
        />
      )}
    </div>
  );
}

/**
 * Stands below the component but is read only during rendering, when the whole module has been
 * evaluated.
 */
const BUTTON =
  'press grid size-7 shrink-0 place-items-center rounded-control text-muted hover:bg-sunken hover:text-ink coarse:size-11 [&_svg]:size-4';
