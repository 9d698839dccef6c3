import { FolderIcon, PinIcon } from 'lucide-react';
import {
  type FocusEvent,
  type KeyboardEvent,
  type MouseEvent,
  memo,
  type SyntheticEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { createPortal } from 'react-dom';
import { useTranslation } from 'react-i18next';
import { getClickTextOffset } from '../../hooks/getClickTextOffset';
import { useToday } from '../../hooks/useToday';
import { isItemArchived } from '../../records/card/boardArchive';
import { getItemThoughts } from '../../records/card/boardItem';
import { getItemPartition } from '../../records/card/itemPartition';
import { readLinkFacts } from '../../records/card/linkFacts';
import { getItemCreatedAt } from '../../records/task/creationTime';
import { RelatedLinks } from '../../tasks/related/RelatedLinks';
import { formatShortDateTime } from '../../utils/dateUtils';
import { isTextEntryTarget } from '../../writing/isTextEntryTarget';
import type { BoardCardProps } from '../cardProps';
import { keepCaretAt, keepWordsInSight } from '../text/keepCaretAt';
import { ThoughtThread } from '../thoughts/ThoughtThread';
import { UnsavedNote } from '../UnsavedNote';
import { areBoardCardPropsEqual } from './areBoardCardPropsEqual';
import { CardContentView } from './CardContentView';
import { CardEditForm, CardThoughtField } from './CardEditForm';
import { CardImageView } from './CardImageView';
import { CardTools } from './CardTools';
import { CollapsibleCardBody } from './CollapsibleCardBody';
import { listFields, useExpandedEditor } from './useExpandedEditor';

/** Elements that react to clicks themselves: a click on them neither selects nor edits the card. */
const CARD_INTERACTIVE_SELECTOR =
  'button, a, input, textarea, select, option, summary, [role="button"], [role="link"], [data-prevent-select-toggle="true"]';

/** One card, wherever the board shows it. Its content decides how it looks. */
export const BoardCard = memo(function BoardCard(card: BoardCardProps) {
  const { item, isEditing, isSelectMode, isDetail, isSingleColumn } = card;
  const { t, i18n } = useTranslation();
  // Renders again at midnight, when the time of a card no longer tells its day.
  useToday();
  const facts = readLinkFacts(item);
  const root = useRef<HTMLElement>(null);
  const [caretOffset, setCaretOffset] = useState<number | null>(null);
  const clickedAt = useRef<number>(null);
  const [embedReloads, setEmbedReloads] = useState(0);
  const [addTarget, setAddTarget] = useState<HTMLElement | null>(null);

  const editor = useExpandedEditor(root, isEditing, isSingleColumn || isDetail, card.isFullscreen);
  const isWide = card.isFullscreen || isSingleColumn || card.isDoubleColumn;
  const hasThoughts = getItemThoughts(item).length > 0;
  const partition = getItemPartition(item);
  const hasTag = card.showPartitionTag && (partition !== undefined || isItemArchived(item));
  const isPinned = Boolean(item.pinned) && !isDetail && !editor.isExpanded;

  useLayoutEffect(() => {
    if (isEditing && clickedAt.current !== null) keepCaretAt(clickedAt.current);
  }, [isEditing]);

  const isBusy = isEditing || isSelectMode;
  const isOwnClick = ({ target }: SyntheticEvent) =>
    !(target as Element).closest(CARD_INTERACTIVE_SELECTOR);

  const startEditing = (event: MouseEvent) => {
    const text = (event.target as Element).closest('.analytics-card-content');
    const isCollapsed = root.current?.querySelector('[data-board-body-collapsed]');
    const clicked = text && getClickTextOffset(event, item.content, text);
    clickedAt.current = clicked === null ? null : event.clientY;
    setCaretOffset(clicked ?? (isCollapsed ? 0 : null));
    card.onStartEditing(event, item);
  };

  const click = (event: MouseEvent) => {
    if (isSelectMode && !isEditing && isOwnClick(event)) card.onToggleSelect(item.id);
  };
  const hold = (event: MouseEvent) => {
    if (!isOwnClick(event) || isTextEntryTarget(event.target)) return;
    // While the card is edited, a press beside its texts leaves the caret where it is: what is typed
    // next would go nowhere. Else, the second press of a double click would select a word.
    if (isEditing || (event.detail === 2 && !isSelectMode)) event.preventDefault();
    const isWriting = isTextEntryTarget(root.current?.querySelector(':focus') ?? null);
    if (isEditing && !isWriting) listFields(root.current)[0]?.focus();
  };
  /**
   * Focuses the card before its text field is removed, so that the keyboard goes on from there. The editing has to
   * be over by then, since a text that the focus leaves is stored.
   */
  const stay = () => {
    keepWordsInSight();
    root.current?.focus({ preventScroll: true });
  };
  const press = (event: KeyboardEvent) => {
    if (!isEditing) return;
    const isTitle = (event.target as HTMLElement).enterKeyHint === 'done';
    // Unlike Escape, Enter counts even after `preventDefault`, which the text editor calls for
    // every Enter.
    if (event.key === 'Enter' && (event.metaKey || event.ctrlKey || isTitle)) {
      event.preventDefault();
      card.onSaveEdit(event);
      stay();
    } else if (event.key === 'Escape' && !event.defaultPrevented) {
      event.preventDefault();
      event.stopPropagation();
      if (editor.isExpanded) return editor.toggle();
      // After a press on one of the card's buttons, no words are meant.
      if (isTextEntryTarget(event.target)) card.onCancelEdit();
      else card.onSaveEdit(event);
      stay();
    }
  };
  const leave = (event: FocusEvent) => {
    if (!isEditing || editor.isMoving()) return;
    // An expanded editor covers the list: a press beside its texts, which focuses nothing else,
    // does not end the editing.
    const { relatedTarget } = event;
    const staysOpen = relatedTarget ? root.current?.contains(relatedTarget) : editor.isExpanded;
    if (staysOpen) return card.onKeepEdit();
    // Another card that is being pressed must not move away.
    if (!relatedTarget?.closest('article')) keepWordsInSight();
    card.onSaveEdit(event);
  };

  const View = item.type === 'text' ? CardContentView : CardImageView;
  const look = isDetail
    ? ''
    : `border bg-surface ${isEditing ? '[&:not(:has(:focus))]:border-warning' : ''} ${isPinned ? 'border-warning/45 bg-linear-to-b from-warning-soft to-warning-soft dark:from-warning/8 dark:to-warning/5' : 'border-line'}`;
  const article = (
    <article
      ref={root}
      id={card.domId}
      data-record-id={item.id}
      tabIndex={-1}
      data-board-editing={isEditing || undefined}
      onClick={click}
      onMouseDown={hold}
      onDoubleClick={(event) => !isBusy && isOwnClick(event) && startEditing(event)}
      onKeyDown={press}
      onBlur={leave}
      className={`group/card hover-area relative min-w-0 touch-manipulation break-inside-avoid rounded-inner text-ink outline-none ${
        card.isFullscreen || isSingleColumn ? 'p-5' : 'p-3'
      } ${isSingleColumn && !isDetail ? 'flex flex-col' : ''} ${look} ${
        card.isSelected ? 'border-accent inset-ring inset-ring-accent' : ''
      } ${isSelectMode ? 'cursor-pointer' : ''} ${
        isEditing ? '' : 'transition-opacity duration-200 starting:opacity-0'
      } ${editor.className}`}
    >
      <header className="mb-1 flex min-h-7 items-center gap-1.5 coarse:-mt-2.5 coarse:mb-0 coarse:min-h-11">
        {isPinned && <PinIcon aria-hidden="true" className="size-3 shrink-0 text-warning-ink" />}
        <span
          className={`grow select-none truncate text-muted tabular-nums ${isWide ? 'text-[12px]' : 'text-[10px]'}`}
        >
          {formatShortDateTime(getItemCreatedAt(item), i18n.language)}
        </span>
        {card.isUnsaved && <UnsavedNote />}
        <CardTools
          card={card}
          facts={facts}
          editor={editor}
          onEdit={startEditing}
          onReloadEmbed={() => setEmbedReloads((count) => count + 1)}
        />
      </header>
      <CollapsibleCardBody
        enabled={item.type === 'text' && !isEditing && !facts.isRichLink}
        startsExpanded={editor.isLeft}
        showThoughtRail={!isSelectMode && hasThoughts}
        addButtonTargetRef={isSelectMode || hasThoughts ? undefined : setAddTarget}
      >
        {/* Browsers move a tap to a control nearby, which is the sign below, unless the text itself has such a style. */}
        <div data-row-start className={isSelectMode ? '' : 'pb-6 active:text-ink'}>
          {isEditing ? (
            <CardEditForm card={card} isWide={isWide} caretOffset={caretOffset} />
          ) : (
            <View card={card} facts={facts} isWide={isWide} embedReloads={embedReloads} />
          )}
        </div>
      </CollapsibleCardBody>
      {!isSelectMode && (
        <ThoughtThread
          item={item}
          isDetail={isDetail}
          onSaveThought={card.onSaveThought}
          onShowImagePreview={card.onShowImagePreview}
          addButtonTarget={hasThoughts ? null : addTarget}
          renderThoughtEditor={
            isEditing
              ? (thought, place) => <CardThoughtField card={card} thought={thought} place={place} />
              : undefined
          }
        />
      )}
      {!isDetail && !isSelectMode && <RelatedLinks itemId={item.id} compact />}
      {hasTag && (
        <button
          type="button"
          onClick={(event) => {
            event.stopPropagation();
            card.onSwitchTab(partition ?? '');
          }}
          className="touch-target press mt-2 flex h-6 max-w-[70%] self-start items-center gap-1 rounded-full bg-sunken px-2 text-hint text-muted hover:text-ink"
        >
          <FolderIcon className="size-3 shrink-0" />
          <span className="truncate">{partition ?? t('pasteBoard.item.unpartitioned')}</span>
        </button>
      )}
    </article>
  );
  if (!editor.target) return article;
  return (
    <>
      <div aria-hidden="true" style={{ height: editor.height }} />
      {createPortal(article, editor.target)}
    </>
  );
}, areBoardCardPropsEqual);
