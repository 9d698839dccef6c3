import { MessageSquarePlusIcon } from 'lucide-react';
import { type MouseEvent, type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { useTranslation } from 'react-i18next';
import { getClickTextOffset } from '../../hooks/getClickTextOffset';
import { type BoardItem, type BoardThought, getItemThoughts } from '../../records/card/boardItem';
import { formatShortDateTime } from '../../utils/dateUtils';
import type { ImageItem, SaveThought } from '../boardProps';
import { getTagLabelWidth } from '../getTagLabelWidth';
import { ThoughtComposer } from './ThoughtComposer';
import { ThoughtContent } from './ThoughtContent';
import { ThoughtEditor } from './ThoughtEditor';
import { useHasThoughtDraft } from './thoughtDrafts';

type ThoughtThreadProps = {
  item: BoardItem;
  isDetail?: boolean;
  /** Without it the thread can only be read. */
  onSaveThought?: SaveThought;
  /** Holds the button for the first thought, under the text of a card that has none. */
  addButtonTarget?: Element | null;
  /** While the whole card is edited, its form brings a field for each thought. */
  renderThoughtEditor?: (thought: BoardThought, place: number) => ReactNode;
  onShowImagePreview: (image: ImageItem) => void;
};

type OpenEditor = { thought: BoardThought; place: number; caret: number | null };

/** More than these, and only the latest is shown. */
const SHORT_THREAD = 3;

/** What came to the user's mind about a card, from the oldest to the latest. */
export function ThoughtThread({
  item,
  isDetail = false,
  onSaveThought,
  addButtonTarget,
  renderThoughtEditor,
  onShowImagePreview,
}: ThoughtThreadProps) {
  const { t, i18n } = useTranslation();
  const [isExpanded, setExpanded] = useState(isDetail);
  const [open, setOpen] = useState<OpenEditor | 'new' | null>(null);
  const [news, setNews] = useState<string>();
  const ref = useRef<HTMLDivElement>(null);
  const addButton = useRef<HTMLButtonElement>(null);
  const focusNext = useRef<string>(undefined);

  const editing = open === 'new' ? null : open;
  const thoughts = keepEdited(getItemThoughts(item), editing);
  const total = thoughts.length + 1;
  const width = getTagLabelWidth(total);
  const isLong = thoughts.length > SHORT_THREAD;
  const first = isLong && !isExpanded ? thoughts.length - 1 : 0;

  // Whoever works with the keyboard goes on where the editor was.
  useLayoutEffect(() => {
    if (open || focusNext.current === undefined) return;
    const thought = `[data-thought-id="${CSS.escape(focusNext.current)}"] > button:last-child`;
    const target = ref.current?.querySelector<HTMLElement>(thought) ?? addButton.current;
    focusNext.current = undefined;
    target?.focus({ preventScroll: true });
  }, [open]);

  const start = (next: OpenEditor | 'new') => {
    setNews('');
    setOpen(next);
  };
  const edit = (event: MouseEvent, thought: BoardThought, place: number) =>
    start({ thought, place, caret: getClickTextOffset(event, thought.content) });
  const close = ({ isSaved, byKey }: { isSaved: boolean; byKey: boolean }) => {
    if (byKey) focusNext.current = editing?.thought.id ?? '';
    if (isSaved) setNews(t(`pasteBoard.thoughts.${editing ? 'updated' : 'saved'}`));
    setOpen(null);
  };

  const isComposing = open === 'new';
  const hasDraft = useHasThoughtDraft(item.id);
  const button = onSaveThought && !(isDetail && isComposing) && (
    <button
      ref={addButton}
      type="button"
      data-board-add-thought
      disabled={isComposing}
      aria-label={t('pasteBoard.thoughts.add')}
      title={isDetail ? undefined : t('pasteBoard.thoughts.add')}
      onClick={() => start('new')}
      style={{ width: isDetail ? undefined : addButtonTarget ? 20 : width }}
      className={`touch-target press flex h-7 shrink-0 items-center justify-center gap-2 rounded-full text-hint ${hasDraft || isComposing ? 'text-accent-ink' : `text-muted hover:text-ink ${isDetail ? '' : 'quiet'}`}`}
    >
      <MessageSquarePlusIcon className="size-4" />
      {isDetail && !addButtonTarget && t('pasteBoard.thoughts.add')}
    </button>
  );

  const isWaiting = Boolean(addButtonTarget) && !isComposing;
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
      style={{ marginInlineStart: 10 - width / 2 }}
      // What is written here is no shortcut of the board, and no picture for a card of its own.
      onKeyDown={(event) => {
        if (!open) return;
        event.stopPropagation();
        // A dialog around it would close too.
        if (event.key === 'Escape') event.preventDefault();
      }}
      onPaste={(event) => open && event.stopPropagation()}
    >
      {status}
      {thoughts.length > 0 && <Rail width={width} className="h-4" />}
      {isLong && (
        <button
          type="button"
          aria-expanded={isExpanded}
          aria-label={t(`pasteBoard.thoughts.${isExpanded ? 'collapse' : 'expand'}`, {
            count: thoughts.length - 1,
          })}
          onClick={() => setExpanded(!isExpanded)}
          style={{ width }}
          className="touch-target relative grid h-9 place-items-center text-muted hover:text-ink"
        >
          <Stroke className={isExpanded ? 'rotate-45' : '-translate-y-1'} />
          <Stroke className={isExpanded ? '-rotate-45' : 'translate-y-1'} />
        </button>
      )}
      <ol>
        {thoughts.slice(first).map((thought, at) => {
          const place = first + at;
          const label = `${t('pasteBoard.thoughts.edit')} ${place + 1}`;
          const canEdit = onSaveThought && !open && !renderThoughtEditor;
          return (
            <li key={thought.id} className="flex">
              <div className="flex shrink-0 flex-col items-center" style={{ width }}>
                <span className="rounded-full border border-line bg-sunken px-2 py-0.5 text-hint text-muted tabular-nums">
                  {place + 2}/{total}
                </span>
                {place < thoughts.length - 1 && <span className="w-px grow bg-line-strong" />}
              </div>
              <div className="min-w-0 grow ps-2 pb-2">
                <time
                  dateTime={String(thought.createdAt ?? '')}
                  className="block py-0.5 text-hint text-muted"
                >
                  {formatShortDateTime(thought.createdAt, i18n.language) ||
                    t('pasteBoard.thoughts.unknownTime')}
                </time>
                {renderThoughtEditor?.(thought, place) ??
                  (onSaveThought && editing?.thought.id === thought.id ? (
                    <ThoughtEditor
                      itemId={item.id}
                      thought={thought}
                      caret={editing.caret}
                      onSave={(text) => onSaveThought(item.id, thought.id, text)}
                      onClose={close}
                    />
                  ) : (
                    <ThoughtContent
                      item={item}
                      thought={thought}
                      label={label}
                      onEdit={canEdit ? (event) => edit(event, thought, place) : undefined}
                      onChange={
                        canEdit ? (text) => onSaveThought(item.id, thought.id, text) : undefined
                      }
                      onShowImagePreview={onShowImagePreview}
                    />
                  ))}
              </div>
            </li>
          );
        })}
      </ol>
      <div className="flex items-start gap-2">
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
}

/** Whoever is writing in a thought keeps it, also when another window deletes it. */
function keepEdited(thoughts: BoardThought[], editing: OpenEditor | null): BoardThought[] {
  if (!editing || thoughts.some(({ id }) => id === editing.thought.id)) return thoughts;
  return thoughts.toSpliced(editing.place, 0, editing.thought);
}

function Rail({ width, className }: { width: number; className: string }) {
  return (
    <div className={`flex justify-center ${className}`} style={{ width }}>
      <span className="w-px bg-line-strong" />
    </div>
  );
}

function Stroke({ className }: { className: string }) {
  return (
    <span
      className={`absolute h-0.5 w-3.5 rounded-full bg-current transition-[rotate,translate] duration-200 motion-reduce:transition-none ${className}`}
    />
  );
}
