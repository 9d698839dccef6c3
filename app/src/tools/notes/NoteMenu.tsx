/*
 * Draws the button and popover menu of a note, with one pane of actions and one pane of reminder
 * lists. The parent owns which pane is open and gets changes through `onView`, while both panes
 * share the state of the send under way through `sending`. A pressed target is sent at once,
 * except for reminders without a list: that press opens the list pane, where choosing a list
 * returns to the actions and sends. The lists come from the desktop bridge and are asked for each
 * time their pane mounts.
 */
import {
  BellRingIcon,
  BrainIcon,
  CheckIcon,
  ChevronLeftIcon,
  EllipsisIcon,
  EraserIcon,
  LinkIcon,
  ListIcon,
  LoaderCircleIcon,
  RotateCwIcon,
  StickyNoteIcon,
} from 'lucide-react';
import {
  type ComponentProps,
  type ReactNode,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { useTranslation } from 'react-i18next';
import { NOTE_TARGETS, type NoteTarget, type ReminderLists } from '../../bridge/desktopNotes';
import { getDesktopBridge, isMacLikePlatform } from '../../bridge/pageHost';
import type { Result } from '../../bridge/requests';
import { ModuleHeaderButton } from '../../ui/ModuleHeaderButton';
import { moveInMenu } from '../../ui/moveInMenu';
import { Popover } from '../../ui/Popover';
import { menuEntryClass } from '../../ui/PopoverMenu';
import type { ReminderList, useNoteSending } from './useNoteSending';

/**
 * 'lists' and 'missingList' show the same pane; the second adds a notice above the lists.
 */
export type NoteMenuView = 'actions' | 'lists' | 'missingList';

type NoteMenuProps = {
  /**
   * One object serves the button and both panes, so they agree on whether a send is running and
   * which list is known.
   */
  sending: ReturnType<typeof useNoteSending>;
  /**
   * Disables the targets and clearing. Adding a reference stays possible in an empty note.
   */
  isEmpty: boolean;
  /** Null while the menu is closed. */
  view: NoteMenuView | null;
  onView: (view: NoteMenuView | null) => void;
  onReference: () => void;
  onOpenSent: () => void;
  onClear: () => void;
};

/** The menu of a note: where it can be sent, and what else can be done with it. */
export function NoteMenu(props: NoteMenuProps) {
  const { sending, view, onView } = props;
  const { t } = useTranslation();
  // Kept in state and not in a ref, because the popover needs the element itself: once the button
  // is mounted, setting it renders again, and a menu that starts open can then appear.
  const [trigger, setTrigger] = useState<HTMLButtonElement | null>(null);
  return (
    <>
      <ModuleHeaderButton
        ref={setTrigger}
        title={t('desktopNotes.actions')}
        aria-haspopup="menu"
        aria-expanded={view !== null}
        aria-busy={sending.sending !== null}
        onClick={() => onView(view ? null : 'actions')}
      >
        {sending.sending ? <Spinner /> : <EllipsisIcon />}
      </ModuleHeaderButton>
      {view && trigger && (
        <Popover
          role="menu"
          label={t('desktopNotes.actions')}
          trigger={trigger}
          onClose={() => onView(null)}
          onKeyDown={(event) => moveInMenu(event, event.currentTarget)}
          className="w-80"
        >
          {view === 'actions' ? (
            <Actions
              {...props}
              onOpenSent={() => {
                // The pressed item goes with the menu, so the focus moves to the button of the menu.
                trigger.focus({ preventScroll: true });
                props.onOpenSent();
              }}
            />
          ) : (
            <Lists {...props} />
          )}
        </Popover>
      )}
    </>
  );
}

/**
 * Actions reads icon and label from here without a check, so each target in NOTE_TARGETS needs an
 * entry.
 */
const TARGETS = {
  board: { icon: StickyNoteIcon, label: 'desktopNotes.toBoard' },
  brainDump: { icon: BrainIcon, label: 'desktopNotes.toBrainDump' },
  reminders: { icon: BellRingIcon, label: 'desktopNotes.toReminders' },
} as const;

/** Reminders exist only on Apple's devices. */
const isThere = (target: NoteTarget) => target !== 'reminders' || isMacLikePlatform();

function Actions({ sending, isEmpty, onView, onReference, onOpenSent, onClear }: NoteMenuProps) {
  const { t } = useTranslation();
  const { send, list, result } = sending;
  const reminders = useRef<HTMLButtonElement>(null);
  // `disabled` would take the focus from a pressed button, and with it the menu's keys.
  const blocked = { disabled: isEmpty, 'aria-disabled': sending.sending !== null };

  // Runs once per mount, which includes each return from the list pane, as the two panes replace
  // each other. Where reminders are not offered, the ref stays null and nothing is focused.
  useLayoutEffect(() => {
    // After the list of reminders, its pressed item is gone and nothing has the focus.
    if (document.activeElement === document.body) reminders.current?.focus();
  }, []);

  function choose(target: NoteTarget) {
    // `aria-disabled` only announces the state, and the click still arrives, so a second send has
    // to be stopped here.
    if (sending.sending) return;
    // Reminders need a list first. Without one, the list pane takes over and does the sending
    // itself; with a known list, the press sends straight away.
    if (target === 'reminders' && !list) onView('lists');
    else void send(target);
  }

  return (
    <>
      <Item icon={<LinkIcon />} onClick={onReference}>
        {t('desktopNotes.reference')}
      </Item>
      <hr className="mx-2.5 my-1.5 border-line" />
      {NOTE_TARGETS.filter(isThere).map((target) => {
        const { icon: Icon, label } = TARGETS[target];
        // What is sent again may become a new task, so the last one says nothing any more.
        const isSent = !sending.sending && result?.target === target && result.status === 'sent';
        // The entry that opens the sent item sits beside the target and not inside it, since a
        // button may not contain another button. It needs an `id` in the result, so a target that
        // returned none shows just the check mark.
        return (
          <div key={target} className="flex items-center">
            <Item
              {...blocked}
              ref={target === 'reminders' ? reminders : undefined}
              icon={sending.sending === target ? <Spinner /> : <Icon />}
              onClick={() => choose(target)}
            >
              <span className="min-w-0 flex-1">
                {t(label)}
                {target === 'reminders' && list && (
                  <small className="ph-no-capture block truncate text-hint text-muted">
                    {list.name}
                  </small>
                )}
              </span>
              {isSent && (
                <small className="flex items-center gap-1 text-hint text-success-ink [&_svg]:size-3! [&_svg]:text-current!">
                  <CheckIcon />
                  {t('desktopNotes.sentShort')}
                </small>
              )}
            </Item>
            {isSent && result.id !== undefined && (
              <Item className="w-auto! shrink-0 text-accent-ink" onClick={onOpenSent}>
                {t('desktopNotes.openSent')}
              </Item>
            )}
          </div>
        );
      })}
      {list && (
        <Item icon={<ListIcon />} onClick={() => onView('lists')}>
          {t('desktopNotes.changeList')}
        </Item>
      )}
      <hr className="mx-2.5 my-1.5 border-line" />
      <Item {...blocked} icon={<EraserIcon />} onClick={() => sending.sending || onClear()}>
        {t('desktopNotes.clearNote')}
      </Item>
    </>
  );
}

function Lists({ sending, view, onView }: NoteMenuProps) {
  const { t } = useTranslation();
  // Null means the answer is still awaited; after that it holds either the lists or a failure.
  const [answer, setAnswer] = useState<Result<ReminderLists> | null>(null);
  // Its value is never shown. Raising it makes the effect below run again.
  const [attempt, setAttempt] = useState(0);
  const back = useRef<HTMLButtonElement>(null);

  // The item that led here left with the actions pane, so the focus goes to the back item and the
  // menu's keys keep working.
  useLayoutEffect(() => back.current?.focus(), []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each further attempt asks again.
  useEffect(() => {
    // Belongs to this one run of the effect. The cleanup clears it on a retry or when the pane
    // closes, so a late answer to an earlier attempt cannot replace a newer one.
    let isOpen = true;
    // On a retry this swaps the old failure for the loading notice.
    setAnswer(null);
    const failure = { success: false, error: '' } as const;
    // Without a bridge, or with one that lacks this call, the chain gives undefined and the
    // failure stands in. Otherwise the pane would stay on its loading notice for good.
    const asked = getDesktopBridge()?.desktopReminderLists?.() ?? Promise.resolve(failure);
    asked.then(
      (answer) => isOpen && setAnswer(answer),
      () => isOpen && setAnswer(failure),
    );
    return () => {
      isOpen = false;
    };
  }, [attempt]);

  function choose(list: ReminderList) {
    // Another note is still being sent, and `send` would ignore this one without a word.
    if (sending.sending) return;
    // The pane changes before the send starts, so its progress is visible as the spinner on the
    // reminders entry. The list goes along as an argument, because none may have been known until
    // this press.
    onView('actions');
    void sending.send('reminders', { id: list.id, name: list.name });
  }

  return (
    <>
      <Item ref={back} icon={<ChevronLeftIcon />} onClick={() => onView('actions')}>
        {t('desktopNotes.chooseList')}
      </Item>
      {view === 'missingList' && <Notice>{t('desktopNotes.listMissing')}</Notice>}
      {renderLists()}
    </>
  );

  // A function declaration is hoisted, so the JSX above can call it although it stands after the
  // `return`. The checks go from no answer to failure to empty, and only then are the lists
  // mapped.
  function renderLists() {
    if (!answer) return <Notice>{t('common.loading')}</Notice>;
    if (!answer.success) {
      // This one error code gets its own text about permission; any other failure shows the
      // general one. Both offer a retry.
      const isDenied = answer.error === 'reminders_permission_denied';
      return (
        <>
          <Notice>{t(`desktopNotes.${isDenied ? 'remindersPermission' : 'listsFailed'}`)}</Notice>
          <Item icon={<RotateCwIcon />} onClick={() => setAttempt(attempt + 1)}>
            {t('desktopNotes.retryLists')}
          </Item>
        </>
      );
    }
    if (!answer.lists.length) return <Notice>{t('desktopNotes.noLists')}</Notice>;
    return answer.lists.map((list) => {
      // Either the translated label or `false`, which the filter below drops. An account 'Home' on
      // a list that is not the default gives 'Home', with no separator left hanging.
      const isDefault = list.id === answer.defaultId && t('desktopNotes.defaultList');
      return (
        <Item key={list.id} aria-disabled={sending.sending !== null} onClick={() => choose(list)}>
          <span className="ph-no-capture min-w-0">
            <span className="block truncate">{list.name}</span>
            <small className="block truncate text-hint text-muted">
              {[list.account, isDefault].filter(Boolean).join(' · ')}
            </small>
          </span>
        </Item>
      );
    });
  }
}

/**
 * `className` is taken out so that a caller's classes are added to the shared ones. The remaining
 * props, `ref` among them, are spread last and reach the button, so a caller can override its type
 * or role.
 */
function Item({
  icon,
  children,
  className = '',
  ...props
}: ComponentProps<'button'> & { icon?: ReactNode }) {
  return (
    <button
      type="button"
      role="menuitem"
      className={`${menuEntryClass()} min-w-0 aria-disabled:opacity-40 ${className}`}
      {...props}
    >
      {icon}
      {children}
    </button>
  );
}

/**
 * The status role lets screen readers announce a change such as loading turning into a failure,
 * without moving the focus.
 */
const Notice = ({ children }: { children: string }) => (
  <p role="status" className="px-2.5 py-2 text-muted">
    {children}
  </p>
);

const Spinner = () => <LoaderCircleIcon className="motion-safe:animate-spin" />;
