import { type ComponentProps, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { FLOATING_GAP, fitIntoWindow } from './fitIntoWindow';

type PopoverProps = Omit<ComponentProps<'div'>, 'ref'> & {
  label: string;
  /** The button that opens and closes the popover, which appears below it. */
  trigger: HTMLElement;
  onClose: () => void;
  /** The card of the popover, which stays inside it if there is room. */
  card?: HTMLElement | null;
  /** An element in which presses and focus leave the popover open. By default the button alone. */
  owner?: Element | null;
  /** Lets an Escape also reach the elements below the popover. */
  sharesEscape?: boolean;
};

/** A small panel that belongs to a button. It stays open until Escape or a press elsewhere. */
export function Popover({
  label,
  trigger,
  onClose,
  card,
  owner = trigger,
  sharesEscape = false,
  className = '',
  ...props
}: PopoverProps) {
  const ref = useRef<HTMLDivElement>(null);

  useLayoutEffect(() => {
    const popover = ref.current;
    if (!popover) return;
    // This shows it above all layers, while Tab still reaches it right after the button.
    popover.showPopover();
    const first = popover.querySelector<HTMLElement>(FIRST) ?? popover;
    first.focus({ preventScroll: true });
    const place = () => {
      const { right: end, bottom } = trigger.getBoundingClientRect();
      const frame = card?.getBoundingClientRect();
      if (frame) {
        const room = Math.min(frame.bottom, window.innerHeight - FLOATING_GAP) - bottom;
        popover.style.maxWidth = `${Math.min(frame.width, window.innerWidth) - 2 * FLOATING_GAP}px`;
        popover.style.maxHeight = `${Math.max(80, room - 2 * FLOATING_GAP)}px`;
      }
      const right = frame ? frame.right - FLOATING_GAP : end;
      const { offsetWidth: width, offsetHeight: height } = popover;
      popover.style.left = `${fitIntoWindow(right - width, width, window.innerWidth)}px`;
      popover.style.top = `${fitIntoWindow(bottom + FLOATING_GAP, height, window.innerHeight)}px`;
    };
    place();
    const size = new ResizeObserver(place);
    size.observe(popover);
    window.addEventListener('resize', place);
    window.addEventListener('scroll', place, true);
    return () => {
      size.disconnect();
      window.removeEventListener('resize', place);
      window.removeEventListener('scroll', place, true);
    };
  }, [trigger, card]);

  const leave = useEffectEvent(({ target }: Event) => {
    const isInside = [ref.current, owner].some((element) => element?.contains(target as Node));
    if (!isInside) onClose();
  });
  const closeByKey = useEffectEvent((event: KeyboardEvent) => {
    if (event.key !== 'Escape') return;
    if (!sharesEscape) {
      event.preventDefault();
      event.stopPropagation();
    }
    trigger.focus({ preventScroll: true });
    onClose();
  });
  useEffect(() => {
    const hear = { pointerdown: leave, focusin: leave, keydown: closeByKey };
    const types = Object.entries(hear) as [string, (event: Event) => void][];
    for (const [type, react] of types) document.addEventListener(type, react, true);
    return () => {
      for (const [type, react] of types) document.removeEventListener(type, react, true);
    };
  }, []);

  return (
    <div
      ref={ref}
      popover="manual"
      role="dialog"
      aria-label={label}
      tabIndex={-1}
      className={`fixed inset-auto m-0 max-h-[calc(100dvh-16px)] max-w-[calc(100vw-16px)] overflow-y-auto rounded-note border border-line bg-raised p-1.5 text-ink text-note shadow-popover transition-[opacity,scale] duration-(--motion-enter) starting:scale-96 starting:opacity-0 ${className}`}
      {...props}
    />
  );
}

const FIRST = '[aria-pressed=true], [role=menuitem]';
