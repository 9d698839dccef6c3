import { MessageSquarePlusIcon } from 'lucide-react';
import {
  type MouseEvent,
  type ReactNode,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { createPortal } from 'react-dom';
import { useTranslation } from 'react-i18next';
import { getClickTextOffset } from '../../hooks/getClickTextOffset';
import { type BoardItem, type BoardThought, getItemThoughts } from '../../records/card/boardItem';
import { countFirstRows } from '../../writing/returnToField';
import type { ImageItem, SaveThought } from '../cardProps';
import { holdCard } from '../state/heldCards';
import { keepWordsInSight } from '../text/keepCaretAt';
import { getThoughtNumberWidth } from './getThoughtNumberWidth';
import { ThoughtComposer } from './ThoughtComposer';
import { ThoughtContent } from './ThoughtContent';
import { ThoughtEditor } from './ThoughtEditor';
import { ThoughtRow } from './ThoughtRow';
import { ThreadToggle } from './ThreadToggle';
import { useHasThoughtDraft, useThoughtEdits } from './thoughtDrafts';

type ThoughtThreadProps = {
  item: BoardItem;
  isDetail?: boolean;
  /** Without it the thread can only be read. */
  onSaveThought?: SaveThought;
  /**
   * The element for the button that adds a first thought, under the text of a card without
   * thoughts.
   */
  addButtonTarget?: Element | null;
  /** Given while the whole card is edited: draws the text field for a thought. */
  renderThoughtEditor?: (thought: BoardThought, place: number) => ReactNode;
  onShowImagePreview: (image: ImageItem) => void;
};

type OpenEditor = {
  thought: BoardThought;
  place: number;
  caret: number | null;
  /** How far below the top of the window the text was clicked, in pixels. */
  clickedAt: number;
};

/** If there are more thoughts than this, only the latest one is shown at first. */
const SHORT_THREAD = 3;

/** The thoughts that the user has added to a card, from the oldest to the latest. */
export function ThoughtThread({
  item,
  isDetail = false,
  onSaveThought,
  addButtonTarget,
  renderThoughtEditor,
  onShowImagePreview,
}: ThoughtThreadProps) {
  const { t } = useTranslation();
  const edits = useThoughtEdits(item.id);
  const hasEdits = Object.keys(edits).length > 0;
  const [isExpanded, setExpanded] = useState(
    () => isDetail || hasEdits || countFirstRows(getItemThoughts(item), 0) > 0,
  );
  const [open, setOpen] = useState<OpenEditor | 'new' | null>(null);
  const [news, setNews] = useState<string>();
  const ref = useRef<HTMLDivElement>(null);
  const addButton = useRef<HTMLButtonElement>(null);
  const focusNext = useRef<string>(undefined);

  const editing = open === 'new' ? null : open;
  // If another window deletes the thought, its last text stays in the editor.
  const stored = getItemThoughts(item).find(({ id }) => id === editing?.thought.id);
  if (editing && stored && stored.content !== editing.thought.content) {
    setOpen({ ...editing, thought: stored });
  }
  // The form of the whole card has taken the editor's place.
  if (editing && renderThoughtEditor) setOpen(null);
  const thoughts = keepEdited(getItemThoughts(item), editing);
  const total = thoughts.length + 1;
  const railWidth = getThoughtNumberWidth(total);
  /** How far the numbers reach beyond the card's text: their middle is ten pixels from its edge. */
  const overhang = railWidth / 2 - 10;
  const isLong = thoughts.length > SHORT_THREAD;
  const first = isLong && !isExpanded ? thoughts.length - 1 : 0;

  // Unless an editor was left for something else, the focus goes back to where it was opened. An edited card
  // waits for the focus to leave it, which a field that is removed does not tell.
  useLayoutEffect(() => {
    if (open || focusNext.current === undefined) return;
    const thought = `[data-thought-id="${CSS.escape(focusNext.current)}"] > button:last-child`;
    focusNext.current = undefined;
    // Right after this, the board hands a new thought to its card, and a card's first one moves the button.
    queueMicrotask(() => {
      const target = ref.current?.querySelector<HTMLElement>(thought) ?? addButton.current;
      target?.focus({ preventScroll: true });
    });
  }, [open]);

  const isWriting = open !== null;
  const hold = useEffectEvent(() => holdCard(item));
  useEffect(() => (isWriting ? hold() : undefined), [isWriting]);

  const start = (next: OpenEditor | 'new') => {
    setNews('');
    setOpen(next);
  };
  const close = ({ isSaved, keepsFocus }: { isSaved: boolean; keepsFocus: boolean }) => {
    keepWordsInSight();
    if (keepsFocus) focusNext.current = editing?.thought.id ?? '';
    if (isSaved) setNews(t(`pasteBoard.thoughts.${editing ? 'updated' : 'saved'}`));
    setOpen(null);
  };

  const focusNew = () =>
    ref.current?.querySelector<HTMLElement>('form [data-board-mention=thoughtDraft]')?.focus();

  const isComposing = open === 'new';
  const isWaiting = Boolean(addButtonTarget) && !isComposing;
  const hasDraft = useHasThoughtDraft(item.id);
  // The icon of the button stands in one line with the numbers.
  const buttonLook =
    isDetail && !isWaiting
      ? { paddingInlineStart: (railWidth - 16) / 2 }
      : { width: isWaiting ? 20 : railWidth };
  const button = onSaveThought && !(isDetail && isComposing) && (
    <button
      ref={addButton}
      type="button"
      data-opens="thoughtDraft"
      tabIndex={isComposing ? -1 : undefined}
      aria-label={t('pasteBoard.thoughts.add')}
      title={isDetail || isComposing ? undefined : t('pasteBoard.thoughts.add')}
      // Beside the field of a new thought, it means that field, as at the second press of a double click.
      onMouseDown={(event) => isComposing && event.preventDefault()}
      onClick={() => (isComposing ? focusNew() : start('new'))}
      style={buttonLook}
      className={`touch-target press flex h-7 shrink-0 items-center justify-center gap-2 rounded-full text-hint ${hasDraft || isComposing ? 'text-accent-ink' : `text-muted hover:text-ink ${isDetail ? '' : 'quiet'}`}`}
    >
      <MessageSquarePlusIcon className="size-4" />
      {isDetail && !addButtonTarget && t('pasteBoard.thoughts.add')}
    </button>
  );

  const status = news !== undefined && (
    <p role="status" className="sr-only">
      {news}
    </p>
  );
  if (isWaiting && !thoughts.length) {
    return (
      <>
        {status}
        {addButtonTarget && createPortal(button, addButtonTarget)}
      </>
    );
  }

  return (
    // biome-ignore lint/a11y/useSemanticElements: a field set belongs to a form.
    <div
      ref={ref}
      role="group"
      aria-label={t('pasteBoard.thoughts.title')}
      data-prevent-select-toggle="true"
      style={{ marginInlineStart: -overhang }}
      // While a thought is being written, its keys must not reach the board's shortcuts.
      onKeyDown={(event) => {
        if (!open && !hasEdits) return;
        event.stopPropagation();
        // Otherwise a dialog around the thoughts would close as well.
        if (event.key === 'Escape') event.preventDefault();
      }}
    >
      {status}
      {thoughts.length > 0 && (
        <div className="flex h-4 justify-center" style={{ width: railWidth }}>
          <span className="w-px bg-line-strong" />
        </div>
      )}
      {isLong && (
        <ThreadToggle
          isExpanded={isExpanded}
          count={thoughts.length - 1}
          railWidth={railWidth}
          onToggle={() => setExpanded(!isExpanded)}
        />
      )}
      <ol>
        {thoughts.slice(first).map((thought, at) => {
          const place = first + at;
          return (
            <ThoughtRow
              key={thought.id}
              thought={thought}
              place={place}
              total={total}
              railWidth={railWidth}
            >
              {renderThoughtEditor?.(thought, place) ?? showThought(thought, place)}
            </ThoughtRow>
          );
        })}
      </ol>
      <div
        className="flex items-start gap-2"
        style={{ marginInlineStart: isDetail && isComposing ? overhang : undefined }}
      >
        {isWaiting && addButtonTarget ? createPortal(button, addButtonTarget) : button}
        {isComposing && onSaveThought && (
          <ThoughtComposer
            itemId={item.id}
            onSave={(text, images) => onSaveThought(item.id, null, text, images)}
            onClose={close}
          />
        )}
      </div>
    </div>
  );

  function showThought(thought: BoardThought, place: number) {
    const save = (text: string) => onSaveThought?.(item.id, thought.id, text) ?? false;
    const isEdited = editing?.thought.id === thought.id;
    if (isEdited || thought.id in edits) {
      return (
        <ThoughtEditor
          itemId={item.id}
          thought={thought}
          autoFocus={isEdited}
          caret={isEdited ? editing.caret : null}
          clickedAt={isEdited ? editing.clickedAt : 0}
          onSave={save}
          onClose={close}
        />
      );
    }
    const edit = (event: MouseEvent) =>
      start({
        thought,
        place,
        caret: getClickTextOffset(event, thought.content),
        clickedAt: event.clientY,
      });
    const canEdit = onSaveThought && !open && !renderThoughtEditor;
    return (
      <ThoughtContent
        item={item}
        thought={thought}
        label={`${t('pasteBoard.thoughts.edit')} ${place + 1}`}
        onEdit={canEdit ? edit : undefined}
        onChange={canEdit ? save : undefined}
        onShowImagePreview={onShowImagePreview}
      />
    );
  }
}

/** Keeps the thought that is being edited in the list, even if another window has deleted it. */
function keepEdited(thoughts: BoardThought[], editing: OpenEditor | null): BoardThought[] {
  if (!editing || thoughts.some(({ id }) => id === editing.thought.id)) return thoughts;
  return thoughts.toSpliced(editing.place, 0, editing.thought);
}
