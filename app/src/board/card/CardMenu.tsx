/*
 * Renders a card's menu in a portal, places it under the button that opened it and closes it again
 * when the user turns elsewhere. The parent owns the open state: the menu exists only while it is
 * open, and each way of closing ends in `onClose`. Listeners on the window handle keys, presses,
 * typing, scrolling and resizing. Most entries close the menu before they act, while refreshing
 * leaves it open so that its label can report the progress.
 */
import {
  ArchiveIcon,
  ArchiveRestoreIcon,
  ExternalLinkIcon,
  FolderInputIcon,
  MaximizeIcon,
  PencilIcon,
  PictureInPicture2Icon,
  PinIcon,
  PinOffIcon,
  RefreshCwIcon,
  SquareArrowOutUpRightIcon,
  Trash2Icon,
} from 'lucide-react';
import {
  type MouseEvent,
  type ReactNode,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { useTranslation } from 'react-i18next';
import { useCloseAfterSuccess } from '../../hooks/useCloseAfterSuccess';
import { useTouchDevice } from '../../hooks/useTouchDevice';
import type { LinkFacts } from '../../records/card/linkFacts';
import { openExternalLink } from '../../services/openExternalLink';
import { CopyStatusIcon } from '../../ui/CopyStatusIcon';
import { FLOATING_GAP, fitIntoWindow } from '../../ui/fitIntoWindow';
import { menuClass, menuEntryClass } from '../../ui/PopoverMenu';
import type { BoardCardProps } from '../cardProps';
import { BodyPortal } from './BodyPortal';
import { RefreshLabel } from './RefreshLabel';

type CardMenuProps = {
  card: BoardCardProps;
  facts: LinkFacts;
  /** The button under which the menu opens. Another press on it closes the menu. */
  trigger: HTMLElement;
  onClose: () => void;
  onEdit: (event: MouseEvent) => void;
  onRefresh: () => void;
};

/** The menu with everything that can be done with a card. */
export function CardMenu({ card, facts, trigger, onClose, onEdit, onRefresh }: CardMenuProps) {
  const { t } = useTranslation();
  const { item } = card;
  const { externalLink, music } = facts;
  const isTouchDevice = useTouchDevice();
  const menu = useRef<HTMLDivElement>(null);

  // The focus has to move before `onClose`, because afterwards the focused entry is gone. If the
  // focus is already elsewhere, it stays there.
  const close = () => {
    // The focus must not get lost with the menu, since the board's shortcuts depend on it.
    if (menu.current?.contains(document.activeElement)) trigger.focus({ preventScroll: true });
    onClose();
  };
  // Copying the link goes through this hook instead of `entry`, which would close the menu before
  // the copying even starts.
  const closeAfterSuccess = useCloseAfterSuccess(true, close);
  // Builds an entry that closes the menu first and acts second. The focus is then back on the
  // trigger, and the action is free to move it on, for example into an editor.
  const entry = (icon: ReactNode, label: ReactNode, act: (event: MouseEvent) => void) => (
    <Entry
      icon={icon}
      onClick={(event) => {
        close();
        act(event);
      }}
    >
      {label}
    </Entry>
  );

  // Runs before the browser paints, so the menu is not seen in a wrong place. Its height must be
  // measured, so it has to be in the document already. The right edges of menu and button line up:
  // with a client width of 1000 and a button ending at 960, `right` becomes 40 pixels, and it
  // never falls below `FLOATING_GAP`.
  useLayoutEffect(() => {
    const element = menu.current;
    if (!element) return;
    const { right, bottom } = trigger.getBoundingClientRect();
    element.style.top = `${fitIntoWindow(bottom + 5, element.offsetHeight, window.innerHeight)}px`;
    element.style.right = `${Math.max(FLOATING_GAP, document.documentElement.clientWidth - right)}px`;
  }, [trigger]);

  // The trigger counts as inside. If a press on it closed the menu here, the click that follows
  // would find it closed and open it again.
  const isOutside = ({ target }: Event) =>
    ![menu.current, trigger].some((element) => element?.contains(target as Node));
  const press = useEffectEvent((event: KeyboardEvent) => {
    if (isOutside(event)) return;
    const entries = [...(menu.current?.querySelectorAll<HTMLElement>('button:enabled') ?? [])];
    // This is -1 while the focus is still on the trigger.
    const at = entries.indexOf(document.activeElement as HTMLElement);
    // Moves in a circle. With nine entries, ArrowDown on the last gives 9 % 9 = 0, the first;
    // ArrowUp on the first gives -1, which `at` reads as the last. From the trigger, ArrowDown
    // leads to the first entry and ArrowUp to the last.
    const next = { ArrowDown: at + 1, ArrowUp: Math.max(at, 0) - 1, Home: 0, End: -1 }[event.key];
    if (next === undefined && event.key !== 'Escape') return;
    // The key is used up here: the page must not scroll, and shortcuts that listen further down
    // must not react to it as well.
    event.preventDefault();
    event.stopImmediatePropagation();
    if (next !== undefined) return entries.at(next % entries.length)?.focus();
    // Only Escape gets this far. It returns the focus to the trigger in any case.
    trigger.focus({ preventScroll: true });
    onClose();
  });
  // Leaves the focus alone, unlike `close`, since the user is already busy with something else.
  const closeFromOutside = useEffectEvent((event: Event) => isOutside(event) && onClose());
  // Measured once, when the menu opens, as the reference for `closeByMove`. A shift from 200 to
  // 200.6 is tolerated, one from 200 to 240 closes the menu.
  const [openedAt] = useState(() => trigger.getBoundingClientRect().top);
  const closeByMove = useEffectEvent(({ type }: Event) => {
    // Other elements may scroll, and the list may shift a little after a change: the menu closes
    // only if its button has moved.
    const hasMoved = Math.abs(trigger.getBoundingClientRect().top - openedAt) > 1;
    if (type === 'resize' || hasMoved) onClose();
  });
  // The listeners are added once. They still see current props, because effect events read the
  // latest render.
  useEffect(() => {
    const listeners: [string, (event: never) => void][] = [
      ['keydown', press],
      ['pointerdown', closeFromOutside],
      // Whoever types on in a text has only looked into the menu.
      ['input', closeFromOutside],
      ['scroll', closeByMove],
      ['resize', closeByMove],
    ];
    // Listens in the capture phase: scroll events of inner elements do not bubble, so the window
    // would otherwise miss them.
    for (const [type, hear] of listeners) {
      window.addEventListener(type, hear as EventListener, true);
    }
    return () => {
      // Removal needs the same functions and the same capture flag as above, which is why both
      // loops share one array.
      for (const [type, hear] of listeners) {
        window.removeEventListener(type, hear as EventListener, true);
      }
    };
  }, []);

  return (
    <BodyPortal>
      <div
        ref={menu}
        role="menu"
        aria-label={t('pasteBoard.item.more')}
        data-prevent-select-toggle="true"
        // The width is fixed: some labels change while the menu is open, and its entries must not
        // move away from the pointer.
        className={`w-60 ${menuClass}`}
      >
        {entry(
          item.pinned ? <PinOffIcon /> : <PinIcon />,
          t(`pasteBoard.item.${item.pinned ? 'unpin' : 'pin'}`),
          () => card.onTogglePin(item.id),
        )}
        {entry(<PencilIcon />, t('pasteBoard.item.edit'), onEdit)}
        {entry(
          card.archiveRestoreLabel ? <ArchiveRestoreIcon /> : <ArchiveIcon />,
          card.archiveRestoreLabel ?? t('common.archive'),
          () => card.onToggleArchive(item.id),
        )}
        <Entry
          isDanger
          icon={<Trash2Icon />}
          onClick={() => {
            // Written out instead of using `entry` because of `isDanger`, but in the same order:
            // close first, then act.
            close();
            card.onDelete(item.id);
          }}
        >
          {t('pasteBoard.item.delete')}
        </Entry>
        <hr className="mx-2.5 my-1.5 border-line" />
        {!card.isDetail &&
          entry(<SquareArrowOutUpRightIcon />, t('pasteBoard.links.openPage'), () =>
            card.onOpenDetail(),
          )}
        <Entry
          icon={<CopyStatusIcon success={card.copySuccessId === `link:${item.id}`} />}
          onClick={() => closeAfterSuccess(() => card.onCopyPermalink(item.id))}
        >
          {t('pasteBoard.permalink.copy')}
        </Entry>
        {item.type === 'text' && /^https?:/.test(externalLink ?? '') && (
          <Entry
            icon={
              <RefreshCwIcon
                className={card.isRefreshingMetadata ? 'motion-safe:animate-spin' : ''}
              />
            }
            aria-busy={card.isRefreshingMetadata}
            aria-disabled={card.isRefreshingMetadata}
            onClick={onRefresh}
          >
            <RefreshLabel
              state={card.isRefreshingMetadata ? 'loading' : card.metadataRefreshState}
              isStream={facts.audioEmbed?.provider === 'Spotify'}
            />
          </Entry>
        )}
        {externalLink &&
          entry(<ExternalLinkIcon />, t('pasteBoard.item.openLink'), (event) =>
            openExternalLink(event, externalLink),
          )}
        {!facts.isMultiLink &&
          music?.id &&
          !isTouchDevice &&
          entry(<PictureInPicture2Icon />, t('pasteBoard.item.floatingPlay'), () =>
            card.setFloatingMusic({
              itemId: item.id,
              provider: 'netease',
              id: music.id,
              type: music.type,
            }),
          )}
        {item.type === 'image' &&
          entry(<MaximizeIcon />, t('pasteBoard.item.viewFullSize'), () =>
            card.onShowImagePreview(item),
          )}
        {entry(<FolderInputIcon />, t('pasteBoard.actions.moveToTab'), () =>
          card.onMoveToTab(item.id),
        )}
      </div>
    </BodyPortal>
  );
}

type EntryProps = {
  icon: ReactNode;
  children: ReactNode;
  onClick: (event: MouseEvent) => void;
  isDanger?: boolean;
  'aria-busy'?: boolean;
  'aria-disabled'?: boolean;
};

/**
 * `aria-disabled` only changes the look and what screen readers say. The button keeps its focus
 * and can still be clicked, so the handler has to ignore presses that come too early, as `refresh`
 * in `CardTools` does.
 */
function Entry({ icon, children, onClick, isDanger, ...state }: EntryProps) {
  return (
    <button
      type="button"
      role="menuitem"
      {...state}
      onClick={(event) => {
        // React events bubble along the component tree, even out of a portal. Without this, a
        // click in the menu would also reach the click handlers of the card.
        event.stopPropagation();
        onClick(event);
      }}
      className={`${menuEntryClass(isDanger)} aria-disabled:cursor-default aria-disabled:text-muted`}
    >
      {icon}
      {children}
    </button>
  );
}
