import { type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { FLOATING_GAP, fitIntoWindow } from './fitIntoWindow';

type PopoverProps = {
  label: string;
  /** It opens under this button, which also closes it. */
  trigger: HTMLElement;
  onClose: () => void;
  className?: string;
  children: ReactNode;
};

/** A few settings that belong to one button. They stay open until Escape or a press elsewhere. */
export function Popover({ label, trigger, onClose, className = '', children }: PopoverProps) {
  const ref = useRef<HTMLDivElement>(null);

  useLayoutEffect(() => {
    const popover = ref.current;
    if (!popover) return;
    // Over all layers, though the keyboard reaches it right after its button.
    popover.showPopover();
    const first = popover.querySelector<HTMLElement>('[aria-pressed=true]') ?? popover;
    first.focus({ preventScroll: true });
    const place = () => {
      const { right, bottom } = trigger.getBoundingClientRect();
      const { offsetWidth: width, offsetHeight: height } = popover;
      popover.style.left = `${fitIntoWindow(right - width, width, window.innerWidth)}px`;
      popover.style.top = `${fitIntoWindow(bottom + FLOATING_GAP, height, window.innerHeight)}px`;
    };
    place();
    window.addEventListener('resize', place);
    return () => window.removeEventListener('resize', place);
  }, [trigger]);

  const leave = useEffectEvent(({ target }: Event) => {
    const isInside = [ref.current, trigger].some((element) => element?.contains(target as Node));
    if (!isInside) onClose();
  });
  const closeByKey = useEffectEvent((event: KeyboardEvent) => {
    if (event.key !== 'Escape') return;
    // What lies below would close with it.
    event.preventDefault();
    event.stopPropagation();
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
    >
      {children}
    </div>
  );
}
