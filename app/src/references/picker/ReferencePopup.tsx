/*
 * Shows the search results for the text typed after the trigger and lets the user pick one or
 * create a card. The focus stays in the text field, whose keys arrive through `press`. The chosen
 * tab, the row and a waiting Enter live in `mention`, so the popup reports changes with `onChange`
 * and renders what comes back. From the matches it derives the tab, from the tab the rows, and
 * from those the selected row and the hint.
 */
import { CornerDownLeftIcon, type LucideIcon, PlusIcon } from 'lucide-react';
import {
  type ComponentProps,
  type KeyboardEvent,
  type Ref,
  useEffectEvent,
  useId,
  useImperativeHandle,
  useLayoutEffect,
  useMemo,
} from 'react';
import { useTranslation } from 'react-i18next';
import type { BoardItem } from '../../records/card/boardItem';
import type { ReferenceCandidate } from '../../records/reference/referenceCandidates';
import type { ReferenceTarget } from '../../records/reference/referenceLinks';
import type { ReferenceTask } from '../../records/reference/referenceTasks';
import { borrowAttribute } from '../../ui/borrowAttribute';
import { Overlay } from '../../ui/Overlay';
import { ReferenceCandidateLabel } from '../list/ReferenceCandidateLabel';
import { VirtualReferenceList } from '../list/VirtualReferenceList';
import { REFERENCE_ICONS } from '../referenceIcons';
import { useReferenceSearch } from '../search/useReferenceSearch';
import { useSteadySearch } from '../search/useSteadySearch';
import type { Mention } from './mention';
import { getNextPickerTab, SOURCE_NAMES } from './pickerTabs';
import { placePopup } from './placePopup';
import { ReferencePickerTabs } from './ReferencePickerTabs';
import { useCloseWhenLeft } from './useCloseWhenLeft';

export type ReferencePopupHandle = {
  /** Handles a key of the text field, which keeps the focus while the popup is open. */
  press: (event: KeyboardEvent) => void;
};

export type ReferencePopupProps = {
  ref: Ref<ReferencePopupHandle>;
  mention: Mention;
  boardItems: readonly BoardItem[];
  tasks: readonly ReferenceTask[];
  archivedPartitions?: object;
  canCreate: boolean;
  place?: Element;
  /**
   * The parts are merged into the current mention, so a call names only what changes.
   */
  onChange: (change: Partial<Mention>) => void;
  onInsert: (target: ReferenceTarget, title: string) => void;
  onCreate: () => void;
  onClose: () => void;
};

export function ReferencePopup({
  ref,
  mention,
  boardItems,
  tasks,
  archivedPartitions,
  canCreate,
  place,
  onChange,
  onInsert,
  onCreate,
  onClose,
}: ReferencePopupProps) {
  const { t } = useTranslation();
  const id = useId();
  const { field, query } = mention;
  const name = query.trim();
  const { boardExclude } = field.dataset;
  // The field can name a card to leave out: `data-board-exclude="7"` becomes the key `board:7`.
  const search = useReferenceSearch(boardItems, tasks, archivedPartitions, query, {
    exclude: boardExclude && `board:${boardExclude}`,
  });
  const { matches, pending } = useSteadySearch(search);

  // When a finished search has no match, the create tab replaces even a tab the user has chosen.
  // Waiting for `pending` keeps it from appearing before the results are known.
  const isNew = !pending && !matches.length && canCreate && name !== '';
  // `every` is true for an empty array, so the length has to be checked too.
  const hasOnlyTasks = matches.length > 0 && matches.every(({ kind }) => kind === 'task');
  const tab = isNew ? 'create' : (mention.tab ?? (hasOnlyTasks ? 'task' : 'board'));
  // `VirtualReferenceList` takes a new array for another list and returns to its top. The memo
  // keeps the same array while only the selected row changes.
  const rows = useMemo(() => matches.filter(({ kind }) => kind === tab), [matches, tab]);
  const showsCreate = !pending && tab === 'create' && canCreate && name !== '';
  // The stored row may lie beyond a list that has become shorter: row 5 of three results becomes
  // 2. With no results it is 0, which is also the number of the create option.
  const row = Math.min(mention.row, Math.max(rows.length - 1, 0));
  const hint = getHint();
  // Names the selected option for the field's `aria-activedescendant`. The list renders its active
  // row even outside the visible range, so the id has an element to refer to.
  const activeId = showsCreate || rows.length ? `${id}-${row}` : null;

  function getHint() {
    if (pending) return t('common.loading');
    if (rows.length || showsCreate) return null;
    if (tab !== 'create') return t('pasteBoard.links.noMatches');
    return canCreate
      ? t('pasteBoard.links.newReferencePrompt')
      : t('pasteBoard.links.newReferenceUnavailable');
  }
  // Without a label, an option is named by its visible content. That keeps the detail audible for
  // results marked with `duplicateTitle`, which a label of source and title would hide.
  const labelOf = ({ kind, title, duplicateTitle }: ReferenceCandidate) =>
    tasks.length && !duplicateTitle
      ? `${SOURCE_NAMES[kind]} ${title || t('pasteBoard.links.untitled')}`
      : undefined;

  // The row and the error belong to the former tab, so both are reset.
  const chooseTab = (chosen: typeof tab) => onChange({ tab: chosen, row: 0, hasFailed: false });
  // The selection wraps around: with five rows, a step up from row 0 gives (0 − 1 + 5) % 5 = 4.
  // The minimum of 1 avoids a remainder by zero, which would be NaN.
  const moveBy = (step: number) => {
    const count = Math.max(rows.length, 1);
    onChange({ row: (row + step + count) % count });
  };
  const confirm = () => {
    const chosen = rows[row];
    if (showsCreate) onCreate();
    else if (chosen) onInsert(chosen, chosen.title);
  };
  // During a search, Enter is only noted in `isConfirmed`, as the rows on display may not be those
  // for the current text. This checks `search.pending` itself, not the value from
  // `useSteadySearch`.
  useImperativeHandle(ref, () => ({
    press(event) {
      const act = {
        Tab: () => chooseTab(getNextPickerTab(tab, event.shiftKey)),
        ArrowDown: () => moveBy(1),
        ArrowUp: () => moveBy(-1),
        Enter: () => (search.pending ? onChange({ isConfirmed: true }) : confirm()),
        Escape: onClose,
      }[event.key];
      // Keys without an action keep their effect in the field, so the user can go on typing.
      if (!act) return;
      event.preventDefault();
      event.stopPropagation();
      act();
    },
  }));

  // An effect event sees the rows and callbacks of the latest render, though the effect below
  // doesn't depend on them. The flag is cleared first, so that one Enter confirms just once.
  const confirmFound = useEffectEvent(() => {
    onChange({ isConfirmed: false });
    confirm();
  });
  useLayoutEffect(() => {
    // A plain field that is changed while React renders gets its old text back for a moment, without the caret.
    if (mention.isConfirmed && !search.pending) queueMicrotask(confirmFound);
  }, [mention.isConfirmed, search.pending]);

  // The field belongs to the page, not to the popup, so its attributes are only borrowed. They are
  // given back when the popup closes or the field changes.
  useLayoutEffect(() => {
    const marks = [
      borrowAttribute(field, 'aria-autocomplete', 'list'),
      borrowAttribute(field, 'aria-controls', id),
    ];
    return () => {
      for (const giveBack of marks) giveBack();
    };
  }, [field, id]);
  // Kept apart from the effect above, so that moving the selection changes this attribute alone.
  // The function that `borrowAttribute` returns serves as the cleanup.
  useLayoutEffect(
    () => borrowAttribute(field, 'aria-activedescendant', activeId),
    [field, activeId],
  );

  useCloseWhenLeft(field, onClose);

  // Both the create option and the result list take these props, so the id in the field's
  // `aria-controls` exists on each tab.
  const listProps = {
    id,
    role: 'listbox',
    'aria-label': tasks.length
      ? t('desktopNotes.referenceSources')
      : t('pasteBoard.links.materials'),
    'aria-busy': search.pending,
  };
  return (
    <Overlay
      place={place}
      data-board-mention-popup=""
      // A press in the popup must not take the focus from the text field.
      onMouseDownCapture={(event) => event.preventDefault()}
      style={placePopup(mention)}
      className="fixed z-(--layer-menu) flex flex-col gap-1.5 overflow-hidden rounded-note border border-line bg-raised p-1.5 text-ink text-note shadow-popover transition-opacity duration-(--motion-enter) starting:opacity-0"
    >
      <p className="flex shrink-0 gap-2 px-2 pt-1 text-hint text-muted">
        {t('pasteBoard.links.referencePickerTitle')}
        {name && <span className="ph-no-capture truncate font-medium text-ink">{name}</span>}
      </p>
      <ReferencePickerTabs id={id} active={tab} onChange={chooseTab} t={t} />
      <div
        role="tabpanel"
        id={`${id}-panel`}
        aria-labelledby={`${id}-tab-${tab}`}
        className="flex min-h-0 flex-col"
      >
        {showsCreate ? (
          <div {...listProps}>
            <Option icon={PlusIcon} id={`${id}-0`} aria-selected onClick={onCreate}>
              <span className="ph-no-capture min-w-0 flex-1 truncate text-start">
                {t('pasteBoard.links.createAndReference', { text: name })}
              </span>
            </Option>
          </div>
        ) : (
          <VirtualReferenceList {...listProps} items={rows} activeIndex={row}>
            {(candidate, index) => (
              <Option
                icon={REFERENCE_ICONS[candidate.kind]}
                id={`${id}-${index}`}
                aria-selected={index === row}
                aria-posinset={index + 1}
                aria-setsize={rows.length}
                aria-label={labelOf(candidate)}
                onClick={() => onInsert(candidate, candidate.title)}
              >
                <ReferenceCandidateLabel item={candidate} />
              </Option>
            )}
          </VirtualReferenceList>
        )}
        {hint && (
          <p
            role="status"
            className={`px-2 py-3 text-center text-muted ${pending ? 'transition-opacity delay-300 starting:opacity-0' : ''}`}
          >
            {hint}
          </p>
        )}
        {mention.hasFailed && (
          <p role="alert" className="px-2 py-1.5 text-danger-ink">
            {t('pasteBoard.links.createReferenceError')}
          </p>
        )}
      </div>
      <p className="-mx-1.5 shrink-0 border-line border-t px-3.5 pt-1.5 pb-0.5 text-hint text-muted coarse:hidden">
        {t('pasteBoard.links.referenceKeyboardHint')}
      </p>
    </Overlay>
  );
}

/**
 * An option of either list. Its height of 44 px, at the usual root font size, matches the fixed
 * rows of `VirtualReferenceList`, so the two must change together. The Enter icon is invisible
 * unless the option is selected, but keeps its space, so the text doesn't shift. The props are
 * spread last, so a `className` would replace the classes here.
 */
function Option({
  icon: Icon,
  children,
  ...props
}: ComponentProps<'button'> & { icon: LucideIcon }) {
  return (
    <button
      type="button"
      role="option"
      tabIndex={-1}
      className="flex h-11 w-full items-center gap-2.5 rounded-[10px] px-2.5 hover:bg-sunken aria-selected:bg-accent-soft [&:not([aria-selected=true])>svg:last-child]:invisible [&_svg]:size-4 [&_svg]:shrink-0 [&_svg]:text-muted"
      {...props}
    >
      <Icon />
      {children}
      <CornerDownLeftIcon />
    </button>
  );
}
