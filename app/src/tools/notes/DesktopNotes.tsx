/*
 * Shows one of seven notes in an editor or a preview, and lets the user link, send, clear and
 * undo. What is written reaches `change` through the handlers of the mention picker. It saves the
 * note, keeps track of lost words and drops the last sending result. Buttons that alter the text
 * use `edit`, which first brings the editor back and then works through it, so their changes take
 * the same path. Carets and scroll offsets are kept for each slot and restored when the slot or
 * the view changes.
 */
import { AppWindowIcon, EyeIcon, PencilIcon, Undo2Icon } from 'lucide-react';
import {
  type CSSProperties,
  type KeyboardEvent,
  useDeferredValue,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { flushSync } from 'react-dom';
import { useTranslation } from 'react-i18next';
import { isNoteSlot, type NoteSlot } from '../../bridge/desktopNotes';
import { getDesktopBridge } from '../../bridge/pageHost';
import { useKeyDown } from '../../hooks/useKeyDown';
import { useStickyState } from '../../hooks/useStickyState';
import { getLegacyReferences, getNoteText, losesWords } from '../../records/notes/desktopNotes';
import type { ReferenceTarget } from '../../records/reference/referenceLinks';
import { buildBoardPermalink, buildTaskPermalink } from '../../records/reference/tavrin-permalinks';
import { BoardItemsContext } from '../../references/BoardItemsContext';
import type { ReferenceTextField } from '../../references/editor/createReferenceEditor';
import { ReferenceTextEditor } from '../../references/editor/ReferenceTextEditor';
import { useMentionPicker } from '../../references/picker/useMentionPicker';
import { ReferenceTasksContext } from '../../references/taskContexts';
import { rememberRecentReference } from '../../services/recentReferences';
import { reportLocalFailure } from '../../storage/reportLocalFailure';
import { DueDateBadge } from '../../tasks/DueDateBadge';
import { ModuleHeaderButton } from '../../ui/ModuleHeaderButton';
import { ScrollArea } from '../../ui/ScrollArea';
import { afterWord } from '../../writing/caret';
import { isTextEntryTarget } from '../../writing/isTextEntryTarget';
import { NoteMenu, type NoteMenuView } from './NoteMenu';
import { NotePreview } from './NotePreview';
import { NoteReferencePicker } from './NoteReferencePicker';
import { NOTE_COLORS, NoteSlots } from './NoteSlots';
import { useDesktopNotes } from './useDesktopNotes';
import { type Selection, useNoteMemory } from './useNoteMemory';
import { useNoteReferences } from './useNoteReferences';
import { parseNote, useNoteSending } from './useNoteSending';

type DesktopNotesProps = {
  /** In a window of its own, or in the dock at the edge of the screen. */
  surface?: 'window' | 'panel';
  /**
   * Dark colours on a transparent ground, in place of the tinted paper.
   */
  appearance?: 'island';
  /** Each new object focuses the note, and may choose which one is shown. */
  focusRequest?: { slot?: unknown } | null;
};

/** Seven notes for quick thoughts. Each can be sent to the board, the task list or Reminders. */
export default function DesktopNotes({
  surface = 'window',
  appearance,
  focusRequest,
}: DesktopNotesProps) {
  const { t } = useTranslation();
  const { notes, save, retry, hasFailed } = useDesktopNotes(surface);
  const { carets, offsets } = useNoteMemory(surface);
  const [storedSlot, setSlot] = useStickyState(0, `nefo-desktop-note-slot-${surface}`);
  // What is stored may not be a slot, in which case the first note is shown.
  const slot = isNoteSlot(storedSlot) ? storedSlot : 0;
  const [isPreview, setPreview] = useState(false);
  const [isPicking, setPicking] = useState(false);
  const [menu, setMenu] = useState<NoteMenuView | null>(null);
  /** The text that was left in each note after a change that removed words, to offer an undo. */
  const [remains, setRemains] = useState<Partial<Record<NoteSlot, string>>>({});
  const [hasOpenFailed, setOpenFailed] = useState(false);
  const [isOpening, setOpening] = useState(false);
  const editor = useRef<ReferenceTextField>(null);
  const body = useRef<HTMLElement>(null);

  const { items, tasks, toLink, openReference } = useNoteReferences();
  // Links that are still stored beside a note are part of its text here already, so the effect
  // below has only to save the result.
  const texts = useMemo(() => notes.map((note) => getNoteText(note, toLink)), [notes, toLink]);
  const text = texts[slot] ?? '';
  const sending = useNoteSending(slot, text, {
    onListMissing: () => setMenu('missingList'),
    onStorageFull() {
      // The menu would cover the message that leads to more room.
      edit(() => {});
      reportLocalFailure('storage_full');
    },
  });
  const { result } = sending;

  // Older versions stored links beside the text. They are moved into it.
  useEffect(() => {
    // Looks through all notes, not just the one that is shown. `toNote` empties the old fields, so
    // the run after the save finds nothing more to move.
    const old = notes.flatMap((note, slot) =>
      getLegacyReferences(note).length ? [[slot, toNote(texts[slot] ?? '')]] : [],
    );
    if (old.length) save(Object.fromEntries(old));
  }, [notes, texts, save]);

  function change(next: string) {
    // An equal text must neither withdraw the undo nor drop the result of a sending.
    if (next === text) return;
    // Keeps what is left and not what was lost, as the editor itself holds the history. Clearing
    // `Tea` stores an empty string here. A later change that loses no words stores undefined,
    // which matches no text and so hides the button.
    setRemains((known) => ({ ...known, [slot]: losesWords(text, next) ? next : undefined }));
    save({ [slot]: toNote(next) });
    // The result is about the text as it was sent, and its link and `Sent` would mislead beside
    // another one.
    sending.forget();
  }
  // The key `note` is the value of `data-board-mention` on the editor.
  const mention = useMentionPicker({ note: change }, items, tasks);

  function chooseSlot(next: NoteSlot) {
    // Ends a word that is still being composed, which would otherwise land in the next note.
    editor.current?.blur();
    // Must follow the blur. The change that the blur may cause is saved under the slot of this
    // render, which is still the old one.
    setSlot(next);
    setPicking(false);
  }

  /** Changes the text through the editor, so that its undo covers the change. */
  function edit(run: (field: ReferenceTextField) => void) {
    // The editor is hidden during the preview, and a hidden field cannot take the focus. The flush
    // makes it visible before the lines below use it.
    flushSync(() => {
      setPreview(false);
      setPicking(false);
      setMenu(null);
    });
    const field = editor.current;
    if (!field) return;
    // The layout effect focuses the editor only after a change of slot or view, so closing a menu
    // or the picker relies on this call.
    field.focus({ preventScroll: true });
    run(field);
  }

  /** Whoever writes on after a press of a button, for example to send the note, means its text. */
  function writeOn({ target, key, ctrlKey, metaKey }: KeyboardEvent) {
    // Passes a single visible character, such as `s`. Names such as `Enter` are longer, and a
    // space is left out because it presses the focused button.
    const isLetter = /^\S$/u.test(key) && !ctrlKey && !metaKey;
    if (isLetter && !isPicking && !isTextEntryTarget(target)) edit(() => {});
  }

  function insertReference(target: ReferenceTarget, title?: string) {
    rememberRecentReference(target);
    // The picker took the focus from the editor, so the place comes from the remembered caret. A
    // selection is replaced by the link.
    const [start, end] = getSelection(slot, text);
    edit((field) => field.insertText(toLink(target, title), start, end));
  }

  const getSelection = (slot: NoteSlot, { length }: string): Selection => {
    // A note without a remembered caret goes on at its end. The text may have become shorter
    // since, for example in another window, so a caret at 12 in a text of 3 characters becomes 3.
    const [start, end] = carets.get(slot) ?? [length, length];
    return [Math.min(start, length), Math.min(end, length)];
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: only another note or view restores the place.
  useLayoutEffect(() => {
    const field = editor.current;
    if (!isPreview && field) {
      afterWord(() => {
        field.focus({ preventScroll: true });
        field.setSelectionRange(...getSelection(slot, field.value));
      });
    }
    // All notes and both views share one scroll area, which would otherwise stay where the last
    // one was. This happens before the browser paints, so no wrong place flashes up.
    if (body.current) body.current.scrollTop = offsets.get(slot) ?? 0;
  }, [slot, isPreview]);

  const rememberCaret = useEffectEvent(() => {
    const field = editor.current;
    // The event is heard for the whole document. A selection in the picker or the preview must not
    // replace the caret of the note.
    if (!field || document.activeElement !== field) return;
    carets.set(slot, [field.selectionStart, field.selectionEnd]);
  });
  useKeyDown((event) => {
    const isMod = event.metaKey || event.ctrlKey;
    if (event.defaultPrevented || event.isComposing || !isMod || !event.shiftKey) return;
    // `code` stands for the place of the key, so neither Shift nor the layout of the keyboard
    // changes it.
    if (event.code !== 'KeyM') return;
    event.preventDefault();
    setPreview(!isPreview);
  });
  useEffect(() => {
    // The listener is added once, yet the effect event it calls sees the slot of the latest
    // render.
    const hearSelection = () => rememberCaret();
    document.addEventListener('selectionchange', hearSelection);
    return () => document.removeEventListener('selectionchange', hearSelection);
  }, []);

  const obey = useEffectEvent(({ slot: wanted }: { slot?: unknown }) => {
    // A request without a valid slot keeps the current note and just focuses it.
    if (isNoteSlot(wanted)) chooseSlot(wanted);
    setPreview(false);
    // Needed beside the layout effect, which does not run if the wanted note is already open in
    // the editor.
    afterWord(() => editor.current?.focus({ preventScroll: true }));
  });
  useEffect(() => {
    if (focusRequest) obey(focusRequest);
  }, [focusRequest]);

  async function openSent() {
    if (result?.id === undefined) return;
    setMenu(null);
    setOpenFailed(false);
    const bridge = getDesktopBridge();
    if (result.target === 'reminders') {
      // A missing bridge or method gives undefined and a rejected call gives null. Both count as a
      // failure below, like an answer without `success`.
      const answer = await bridge?.desktopNotesOpenReminder?.(String(result.id)).catch(() => null);
      setOpenFailed(!answer?.success);
    } else {
      const build = result.target === 'board' ? buildBoardPermalink : buildTaskPermalink;
      bridge?.openExternal?.(build(result.id));
    }
  }

  async function openWindow() {
    // The button is marked as busy but not disabled, so a second press is dropped here.
    if (isOpening) return;
    setOpening(true);
    setOpenFailed(false);
    const answer = await getDesktopBridge()
      ?.desktopRunShortcutAction?.({ id: 'notesShortcut', noteSlot: slot })
      .catch(() => null);
    // The answer may be an object or a plain value. The null of a rejected call also has the type
    // `object`, hence the `?.`. Without a bridge the answer is undefined, which is a failure too.
    setOpenFailed(!(typeof answer === 'object' ? answer?.success : answer));
    setOpening(false);
  }

  // Lets the date lag behind fast typing, so that parsing the note does not hold up the editor.
  const deferredText = useDeferredValue(text);
  const dueDate = useMemo(
    () => parseNote(deferredText).find(({ dueDate }) => dueDate)?.dueDate,
    [deferredText],
  );
  const color = NOTE_COLORS[slot];
  const toggleLabel = t(`desktopNotes.${isPreview ? 'editMarkdown' : 'markdownPreview'}`);

  return (
    <ReferenceTasksContext value={tasks}>
      <BoardItemsContext value={items}>
        <section
          aria-label={t('desktopNotes.title')}
          data-color={color.name}
          data-surface={surface}
          data-appearance={appearance}
          data-edge-module-surface={surface === 'panel' ? '' : undefined}
          style={{ '--note': color.value } as CSSProperties}
          onKeyDown={writeOn}
          className={`relative flex h-full flex-col text-ink transition-colors ${
            appearance === 'island' ? 'dark bg-transparent' : PAPER
          }`}
        >
          <header className="flex h-10 shrink-0 items-center justify-end gap-1 px-2.5">
            {/* Not offered once another window has changed the note. */}
            {remains[slot] === text && (
              <ModuleHeaderButton onClick={() => edit((field) => field.undo())}>
                <Undo2Icon />
                {t('common.undo')}
              </ModuleHeaderButton>
            )}
            <ModuleHeaderButton
              title={toggleLabel}
              active={isPreview}
              aria-pressed={isPreview}
              onClick={() => setPreview(!isPreview)}
            >
              {isPreview ? <PencilIcon /> : <EyeIcon />}
            </ModuleHeaderButton>
            {surface === 'panel' && (
              <ModuleHeaderButton
                title={t('desktopNotes.openWindow')}
                aria-busy={isOpening}
                onClick={openWindow}
              >
                <AppWindowIcon />
              </ModuleHeaderButton>
            )}
            <NoteMenu
              sending={sending}
              isEmpty={!text.trim()}
              view={menu}
              onView={setMenu}
              onReference={() => {
                // Ends the preview in a render of its own. The layout effect that turns to the
                // editor thus runs before the picker is shown.
                flushSync(() => setPreview(false));
                setMenu(null);
                setPicking(true);
              }}
              onOpenSent={openSent}
              onClear={() => edit((field) => field.insertText('', 0, field.value.length))}
            />
          </header>

          <ScrollArea
            ref={body}
            onScroll={(event) => offsets.set(slot, event.currentTarget.scrollTop)}
            className="min-h-0 flex-1 px-5 pb-2"
          >
            <div {...mention.handlers} hidden={isPreview} className="min-h-full">
              {mention.popup}
              <ReferenceTextEditor
                ref={editor}
                aria-label={t('desktopNotes.editor')}
                placeholder={t('desktopNotes.placeholder')}
                value={text}
                historyScope={String(slot)}
                referenceTasks={tasks}
                markdownShortcuts
                data-board-mention="note"
                onReferenceOpen={openReference}
                className="ph-no-capture min-h-full bg-transparent text-body leading-6 outline-none coarse:text-base"
              />
            </div>
            {isPreview && (
              <NotePreview onOpen={openReference} onEdit={() => setPreview(false)}>
                {text}
              </NotePreview>
            )}
          </ScrollArea>

          {dueDate && (
            <p className="flex items-center px-5 py-1 text-hint text-muted [@media(height<15rem)]:hidden">
              {t('desktopNotes.taskDate')}
              <DueDateBadge date={dueDate} />
            </p>
          )}
          <footer className="flex min-h-12 shrink-0 flex-wrap items-center justify-between gap-x-3 gap-y-1 px-4 pb-2.5">
            <NoteSlots
              texts={texts}
              slot={slot}
              onChoose={(next) => (next === slot ? edit(() => {}) : chooseSlot(next))}
            />
            <p role="status" className="min-w-0 text-hint text-danger-ink">
              {renderStatus()}
            </p>
          </footer>

          {isPicking && (
            <div className="absolute inset-x-3 top-11 z-(--layer-lifted) max-h-[calc(100%-6rem)]">
              <NoteReferencePicker
                items={items}
                tasks={tasks}
                onPick={insertReference}
                onClose={() => edit(() => {})}
              />
            </div>
          )}
        </section>
      </BoardItemsContext>
    </ReferenceTasksContext>
  );

  // The order decides which message wins. Unsaved text comes first, then the last sending, then a
  // failed opening. While a sending runs, the older messages are held back.
  function renderStatus() {
    if (hasFailed) {
      return (
        <button type="button" onClick={retry} className="press font-medium underline">
          {t('desktopNotes.saveFailed')}
        </button>
      );
    }
    if (sending.sending) return null;
    if (result && result.status !== 'sent') {
      const reminders = [t('desktopNotes.reminders'), result.listName].filter(Boolean).join(' · ');
      // Reminders are named together with their list, if the result has one, as in `Reminders ·
      // Work`.
      const target = { board: 'Board', brainDump: 'BrainDump', reminders }[result.target];
      return t(`desktopNotes.${result.status}`, { target });
    }
    return hasOpenFailed && t('desktopNotes.openFailed');
  }
}

/**
 * `--note` is set on the section from the colour of the slot, so the paper changes with the note.
 */
const PAPER =
  'bg-[color-mix(in_oklab,var(--note)_14%,var(--surface))] dark:bg-[color-mix(in_oklab,var(--note)_12%,var(--surface))]';

/**
 * Empties the old fields along with each save. If they were kept, their links would be added to a
 * text that contains them already.
 */
const toNote = (text: string) => ({ text, reference: null, references: undefined });
