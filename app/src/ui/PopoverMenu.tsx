/*
 * Shows a list of actions at a given point, kept inside the window. Opening remembers the element
 * that had the focus, marks it as expanded and moves the focus to the first enabled item. Keys, a
 * choice or a press outside then ask the caller to close, and the caller has to set `open` to
 * false. Except after a press outside, the focus is put back on the opener before the caller hears
 * of it.
 */
import {
  Fragment,
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
  type Ref,
  useEffect,
  useEffectEvent,
  useId,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
} from 'react';
import { borrowAttribute } from './borrowAttribute';
import { FLOATING_GAP, fitIntoWindow } from './fitIntoWindow';
import { moveInMenu } from './moveInMenu';
import { Overlay } from './Overlay';

export type PopoverMenuItem = {
  id: string;
  label: ReactNode;
  icon?: ReactNode;
  onSelect: (event: MouseEvent) => void;
  disabled?: boolean;
  danger?: boolean;
  separatorBefore?: boolean;
};

/** The classes of a menu, for menus that are built without this component. */
export const menuClass =
  'custom-scrollbar fixed z-(--layer-menu) max-h-[calc(100dvh-16px)] max-w-[calc(100vw-16px)] overflow-y-auto rounded-note border border-line bg-raised p-1.5 text-ink text-note shadow-popover outline-none transition-[opacity,scale] duration-(--motion-enter) starting:scale-96 starting:opacity-0';

export function menuEntryClass(isDanger = false): string {
  const colors = isDanger
    ? 'text-danger-ink enabled:hover:bg-danger-soft enabled:focus:bg-danger-soft'
    : 'enabled:hover:bg-sunken enabled:focus:bg-sunken [&_svg]:text-muted';
  return `flex min-h-9 w-full items-center gap-2.5 rounded-[10px] px-2.5 py-1.5 text-start font-medium outline-none disabled:cursor-not-allowed disabled:opacity-40 coarse:min-h-11 [&_svg]:size-4 [&_svg]:shrink-0 ${colors}`;
}

type PopoverMenuProps = {
  open: boolean;
  x?: number;
  y?: number;
  /** The element that gets the focus back. By default the one that had it when the menu opened. */
  trigger?: HTMLElement | null;
  label: string;
  items: readonly PopoverMenuItem[];
  onClose: (reason: 'escape' | 'tab' | 'outside' | 'select') => void;
  menuRef?: Ref<HTMLDivElement>;
  placement?: 'below' | 'above';
  dismissOnOutside?: boolean;
  role?: 'menu' | 'group';
};

/**
 * Mounts the menu anew for each opening, so the opener is looked up and the focus moved every
 * time.
 */
export function PopoverMenu({ open, ...props }: PopoverMenuProps) {
  return open && <OpenMenu {...props} />;
}

function OpenMenu({
  x = 0,
  y = 0,
  trigger,
  label,
  items,
  onClose,
  menuRef,
  placement = 'below',
  dismissOnOutside = true,
  role = 'menu',
}: Omit<PopoverMenuProps, 'open'>) {
  const id = useId();
  const ref = useRef<HTMLDivElement>(null);
  const opener = useRef(trigger);
  useImperativeHandle(menuRef, () => ref.current as HTMLDivElement);

  useLayoutEffect(() => {
    const place = () => {
      const menu = ref.current;
      if (!menu) return;
      // These sizes ignore the scale of the opening transition. A measured box would be 4% too
      // small at its start.
      const { offsetWidth: width, offsetHeight: height } = menu;
      // Above, `y` is the edge the menu stays clear of: with a gap of 8, a height of 100 and a `y`
      // of 300, the top is 192.
      const top = placement === 'above' ? y - height - FLOATING_GAP : y;
      menu.style.left = `${fitIntoWindow(x, width, window.innerWidth)}px`;
      menu.style.top = `${fitIntoWindow(top, height, window.innerHeight)}px`;
    };
    place();
    window.addEventListener('resize', place);
    return () => window.removeEventListener('resize', place);
  }, [x, y, placement]);

  useLayoutEffect(() => {
    // Has to be read before the focus moves into the menu below.
    opener.current ??= document.activeElement as HTMLElement;
    // The body is the active element when nothing has the focus, and it is not marked as an
    // opener.
    const marks =
      opener.current === document.body
        ? []
        : [
            borrowAttribute(opener.current, 'aria-expanded', 'true'),
            borrowAttribute(opener.current, 'aria-controls', id),
          ];
    // If no item is enabled, the menu itself takes the focus, so that keys still reach it.
    const first = ref.current?.querySelector<HTMLElement>('button:enabled') ?? ref.current;
    first?.focus({ preventScroll: true });
    return () => {
      for (const giveBack of marks) giveBack();
    };
  }, [id]);

  const closeFromOutside = useEffectEvent(({ target }: PointerEvent) => {
    const inside = ref.current?.contains(target as Node);
    // The click on the opener will close the menu. Closing it here would make that click open it again.
    const byOpener = opener.current?.ariaHasPopup && opener.current.contains(target as Node);
    // An opener without `aria-haspopup` counts as outside, so a press on it closes the menu here.
    if (dismissOnOutside && !inside && !byOpener) onClose('outside');
  });
  useEffect(() => {
    // Capturing sees the press even if an element below stops it. The effect event reads the
    // latest props, so the listener is added only once.
    document.addEventListener('pointerdown', closeFromOutside, true);
    return () => document.removeEventListener('pointerdown', closeFromOutside, true);
  }, []);

  const close = (reason: 'escape' | 'tab' | 'select') => {
    opener.current?.focus({ preventScroll: true });
    onClose(reason);
  };

  const onKeyDown = (event: KeyboardEvent) => {
    // This handler replaces the one `Overlay` sets for the same event, so it has to stop the key
    // itself.
    event.stopPropagation();
    // The focus is back on the opener, so Tab moves to the element after it.
    if (event.key === 'Tab') return close('tab');
    if (moveInMenu(event, ref.current) || event.key !== 'Escape') return;
    // Tells listeners that check `defaultPrevented` that this Escape has been used.
    event.preventDefault();
    close('escape');
  };

  return (
    <Overlay
      ref={ref}
      id={id}
      role={role}
      aria-label={label}
      tabIndex={-1}
      data-menu=""
      onKeyDown={onKeyDown}
      className={`w-48 ${menuClass}`}
    >
      {items.map((item) => (
        <Fragment key={item.id}>
          {item.separatorBefore && <hr className="mx-2.5 my-1.5 border-line" />}
          <button
            type="button"
            role={role === 'menu' ? 'menuitem' : undefined}
            disabled={item.disabled}
            onClick={(event) => {
              // The focus is back on the opener before the action runs, so a dialog opened by the
              // action can return it there.
              close('select');
              item.onSelect(event);
            }}
            className={menuEntryClass(item.danger)}
          >
            {item.icon}
            {item.label}
          </button>
        </Fragment>
      ))}
    </Overlay>
  );
}
