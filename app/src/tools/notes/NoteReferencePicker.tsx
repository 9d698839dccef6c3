/*
 * Lets the user search cards and tasks, paste a link or create a card, and hands the result to
 * `onPick`. The trimmed query drives everything: if it parses as a reference link, the search is
 * turned off and that link is the one choice. Otherwise the matches are split by tab, and a
 * settled search without matches switches to the create tab. Keys are caught on the whole panel,
 * so the field, the tabs and the virtual list act as one control.
 */
import { PlusIcon, XIcon } from 'lucide-react';
import { type ComponentProps, type KeyboardEvent, useId, useMemo, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useAsyncStickyState } from '../../hooks/useAsyncStickyState';
import type { BoardItem } from '../../records/card/boardItem';
import { getBoardItemTitle } from '../../records/card/boardItemTitle';
import { parseReferenceUrl, type ReferenceTarget } from '../../records/reference/referenceLinks';
import type { ReferenceTask } from '../../records/reference/referenceTasks';
import { resolveReference } from '../../records/reference/resolveReference';
import { ReferenceCandidateLabel } from '../../references/list/ReferenceCandidateLabel';
import {
  VirtualReferenceList,
  type VirtualReferenceListHandle,
} from '../../references/list/VirtualReferenceList';
import { createBoardTextItem } from '../../references/picker/createBoardTextItem';
import {
  getNextPickerTab,
  type ReferencePickerTab,
  SOURCE_NAMES,
} from '../../references/picker/pickerTabs';
import { ReferencePickerTabs } from '../../references/picker/ReferencePickerTabs';
import { REFERENCE_ICONS } from '../../references/referenceIcons';
import { useReferenceSearch } from '../../references/search/useReferenceSearch';
import { useSteadySearch } from '../../references/search/useSteadySearch';
import { SearchField } from '../../ui/SearchField';

type NoteReferencePickerProps = {
  items: readonly BoardItem[];
  tasks: readonly ReferenceTask[];
  /** `title` is set for a card that was created just now. */
  onPick: (target: ReferenceTarget, title?: string) => void;
  onClose: () => void;
};

/** Finds a card or a task to link to, also by a pasted link, or creates a card. */
export function NoteReferencePicker({ items, tasks, onPick, onClose }: NoteReferencePickerProps) {
  const { t } = useTranslation();
  // Ties the tabs to their panel: the panel's label refers to `${id}-tab-${tab}`, so
  // ReferencePickerTabs must build the same ids.
  const id = useId();
  const list = useRef<VirtualReferenceListHandle>(null);
  const panel = useRef<HTMLElement>(null);
  const [query, setQuery] = useState('');
  // The user's own choice, which may differ from the tab on show; see `tab` below.
  const [chosenTab, setTab] = useState<ReferencePickerTab>('board');
  const [hasFailed, setFailed] = useState(false);
  const [archivedPartitions] = useAsyncStickyState<object>(NONE, 'nefo-pasteboard-archived-tabs');

  const name = query.trim();
  const link = parseReferenceUrl(name);
  const search = useReferenceSearch(items, tasks, archivedPartitions, name, { enabled: !link });
  const { matches, pending } = useSteadySearch(search);
  // Counts matches of all kinds. For ' milk ' the name is 'milk': if no card or task matches, this
  // is true, but a single matching task keeps it false even while the board tab is empty.
  const isNew = !link && !pending && name !== '' && !matches.length;
  // Derived and not stored, so the chosen tab returns by itself once the text matches something
  // again.
  const tab = isNew ? 'create' : chosenTab;
  const rows = useMemo(() => matches.filter(({ kind }) => kind === tab), [matches, tab]);

  // Reports failure in two cases, when no card comes back and when something throws. Only the
  // early `return` after `onPick` skips the message.
  function create() {
    try {
      const card = createBoardTextItem(name);
      if (card) {
        onPick({ kind: 'board', sourceId: String(card.id) }, getBoardItemTitle(card));
        return;
      }
    } catch (error) {
      console.error('Error creating a card to link', error);
    }
    setFailed(true);
  }

  const focusField = () => panel.current?.querySelector('input')?.focus();
  // Rows of a virtual list may not be in the DOM, so the list has to focus them by index. A link
  // or the create tab has just one button, found by `data-choice`. With no rows the list is not
  // mounted, so the index -1 that ArrowUp then passes has no effect.
  const focusChoice = (index: number) => {
    if (tab !== 'create' && !link) list.current?.focusIndex(index);
    else panel.current?.querySelector<HTMLElement>('[data-choice]')?.focus();
  };

  function press(event: KeyboardEvent<HTMLElement>) {
    // During composition Enter and the arrows belong to the input method; acting on them would
    // pick a result while a word is still being written.
    if (event.nativeEvent.isComposing) return;
    const isField = event.target instanceof HTMLInputElement;
    const row = (event.target as Element).closest<HTMLElement>('[data-virtual-index]');
    // Anything outside a row counts as first, so ArrowUp leads from there back to the field, as it
    // does from row '0'.
    const isFirst = !row || row.dataset.virtualIndex === '0';
    // An undefined entry leaves the key alone: inside the list the arrows stay with the list, and
    // Enter presses the focused button. Tab changes the tab and starts from the one on show.
    const act = {
      Escape: onClose,
      Tab: () => setTab(getNextPickerTab(tab, event.shiftKey)),
      ArrowDown: isField ? () => focusChoice(0) : undefined,
      ArrowUp: isField ? () => focusChoice(rows.length - 1) : isFirst ? focusField : undefined,
      Enter: isField ? takeFirst : undefined,
    }[event.key];
    if (!act) return;
    event.preventDefault();
    // This runs in the capture phase, so stopping here keeps the key from the list and from the
    // focused element.
    event.stopPropagation();
    act();
  }

  function takeFirst() {
    const [first] = rows;
    // A link needs no results, so it is taken before the check for a pending search.
    if (link) onPick(link);
    // The shown results may still belong to the text before the last key.
    else if (search.pending && chosenTab !== 'create') return;
    else if (tab === 'create') name && create();
    else if (first) onPick(first);
  }

  return (
    <section
      ref={panel}
      aria-label={t('desktopNotes.reference')}
      // Handles keys before the list does, which would move the focus.
      onKeyDownCapture={press}
      className="flex max-h-full flex-col gap-2 rounded-note border border-line bg-raised p-2.5 text-ink text-note shadow-popover"
    >
      <header className="flex items-center justify-between ps-1 font-semibold">
        {t('desktopNotes.reference')}
        <button
          type="button"
          title={t('common.close')}
          aria-label={t('common.close')}
          onClick={onClose}
          className="press touch-target grid size-7 place-items-center rounded-full text-muted hover:bg-sunken hover:text-ink"
        >
          <XIcon className="size-4" />
        </button>
      </header>
      <SearchField
        autoFocus
        value={query}
        onChange={(text) => {
          // A failure message belongs to the earlier text, so typing removes it.
          setQuery(text);
          setFailed(false);
        }}
        aria-label={t('desktopNotes.search')}
        placeholder={t('desktopNotes.referenceSearchPlaceholder')}
      />
      <ReferencePickerTabs id={id} active={tab} onChange={setTab} t={t} />
      <div
        role="tabpanel"
        id={`${id}-panel`}
        aria-labelledby={`${id}-tab-${tab}`}
        className="min-h-0"
      >
        {renderChoices()}
        {hasFailed && (
          <p role="alert" className="px-2 py-1.5 text-danger-ink">
            {t('pasteBoard.links.createReferenceError')}
          </p>
        )}
      </div>
    </section>
  );

  // The order matters: a link is offered even though the search is off, and an empty tab is
  // reported only after the search has settled.
  function renderChoices() {
    if (link) {
      // Looked up just for the title. A link whose source is not found can still be picked, under
      // a general label.
      const source = resolveReference(link, tasks, items);
      return (
        <Choice kind={link.kind} onClick={() => onPick(link)}>
          <span className="truncate">{source?.title || t('desktopNotes.useLink')}</span>
        </Choice>
      );
    }
    if (pending) return <Hint>{t('common.loading')}</Hint>;
    if (tab === 'create') {
      if (!name) return <Hint>{t('pasteBoard.links.newReferencePrompt')}</Hint>;
      return (
        <Choice onClick={create}>
          <span className="ph-no-capture truncate">
            {t('pasteBoard.links.createAndReference', { text: name })}
          </span>
        </Choice>
      );
    }
    if (!rows.length) {
      return <Hint>{t(`desktopNotes.${name ? 'noReferencesFound' : 'noReferences'}`)}</Hint>;
    }
    return (
      <section aria-label={SOURCE_NAMES[tab]}>
        <VirtualReferenceList ref={list} items={rows}>
          {(candidate) => (
            <Choice kind={candidate.kind} onClick={() => onPick(candidate)}>
              <ReferenceCandidateLabel item={candidate} />
            </Choice>
          )}
        </VirtualReferenceList>
      </section>
    );
  }
}

/**
 * One shared array, so the default for the stored state is the same object on each render.
 */
const NONE: never[] = [];

type ChoiceProps = ComponentProps<'button'> & { kind?: ReferenceTarget['kind'] };

/**
 * Without a `kind` the choice creates a card and gets the plus icon. `data-choice` is what
 * `focusChoice` searches for, so it has to stay on the button.
 */
function Choice({ kind, children, ...button }: ChoiceProps) {
  const Icon = kind ? REFERENCE_ICONS[kind] : PlusIcon;
  return (
    <button
      type="button"
      data-choice=""
      className="flex h-11 w-full items-center gap-2.5 rounded-[10px] px-2.5 text-start outline-none hover:bg-sunken focus-visible:bg-accent-soft"
      {...button}
    >
      <Icon className="size-4 shrink-0 text-muted" />
      {children}
    </button>
  );
}

const Hint = ({ children }: { children: string }) => (
  <p role="status" className="px-2 py-4 text-center text-muted">
    {children}
  </p>
);
