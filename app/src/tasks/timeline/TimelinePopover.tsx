import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { FLOATING_GAP } from '../../ui/fitIntoWindow';
import { clamp } from '../../utils/clamp';

type TimelinePopoverProps = {
  /** The point at which the label stands: percents across its container, and pixels from its top. */
  position: number;
  offset?: number;
  below?: boolean;
  /** Shows only the text, below everything else. */
  plain?: boolean;
  interactive?: boolean;
  children: ReactNode;
};

/** A label above or below a point, never wider or higher than the window leaves room for. */
export function TimelinePopover({
  position,
  offset = 0,
  below = false,
  plain = false,
  interactive = false,
  children,
}: TimelinePopoverProps) {
  const ref = useRef<HTMLDivElement>(null);

  useLayoutEffect(() => {
    const box = ref.current;
    const container = box?.offsetParent;
    // A plain text is one short line, which stays within its container.
    if (!box || !container || plain) return;
    const measure = () => {
      const { left, top, width } = container.getBoundingClientRect();
      const x = left + (width * position) / 100;
      const y = top + offset;
      // A list that scrolls would cut off whatever reaches beyond its sides.
      const list = container.closest('[data-scroll-axis]')?.getBoundingClientRect();
      const start = Math.max(0, list?.left ?? 0);
      const end = Math.min(window.innerWidth, list?.right ?? Number.POSITIVE_INFINITY);
      const toSide = Math.min(x - start, end - x) - FLOATING_GAP;
      const toEnd = (below ? window.innerHeight - y : y) - 2 * FLOATING_GAP;
      box.style.maxWidth = `${clamp(2 * toSide, 32, 240)}px`;
      box.style.maxHeight = `${clamp(toEnd, 44, 240)}px`;
    };
    measure();
    const sizes = new ResizeObserver(measure);
    sizes.observe(box);
    sizes.observe(container);
    window.addEventListener('resize', measure);
    return () => {
      sizes.disconnect();
      window.removeEventListener('resize', measure);
    };
  }, [position, offset, below, plain]);

  const look = plain
    ? 'whitespace-nowrap text-muted'
    : 'z-(--layer-lifted) rounded-control border border-line bg-raised px-2.5 py-1.5 text-ink shadow-popover';
  return (
    // biome-ignore lint/a11y: only keeps clicks on its buttons from the row around the timeline.
    <div
      ref={ref}
      data-node-detail={below ? 'time' : 'title'}
      onClick={(event) => event.stopPropagation()}
      style={{
        left: `${position}%`,
        top: offset + (below ? FLOATING_GAP : -FLOATING_GAP),
        translate: `${plain ? -position : -50}% ${below ? 0 : -100}%`,
      }}
      className={`absolute w-max text-hint ${look} ${
        interactive ? 'custom-scrollbar overflow-y-auto' : 'pointer-events-none overflow-hidden'
      }`}
    >
      {children}
    </div>
  );
}
