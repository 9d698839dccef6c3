/*
 * Lets a row of tabs scroll sideways, keeps the selected or focused tab in view and shows where
 * more tabs follow. Scrolling and changes in size lead to `measure`, which sets `more`, and from
 * that come the arrows and the faded edges. `reveal` moves the row if a tab is hidden. The first
 * look at the row is left to the resize observer, which stores the width in a ref; until then, the
 * effect for a changed tab does nothing.
 */
import { ChevronLeftIcon, ChevronRightIcon } from 'lucide-react';
import { type ComponentProps, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { prefersReducedEffects } from '../../../ui/motion';

type TabStripScrollerProps = Omit<ComponentProps<'div'>, 'ref'> & {
  /** Shows all tabs, in several rows if necessary. */
  expanded?: boolean;
  activeKey: string | null;
};

/**
 * Width of the faded edge, and also the distance that `reveal` keeps from the edge, so that a
 * revealed tab doesn't end up under the fade.
 */
const EDGE_PX = 32;

/** A row of tabs that scrolls sideways. Where more tabs follow, it fades out and has an arrow. */
export function TabStripScroller({
  expanded = false,
  activeKey,
  children,
  className = '',
  ...props
}: TabStripScrollerProps) {
  const { t } = useTranslation();
  const viewport = useRef<HTMLDivElement>(null);
  const line = useRef<HTMLDivElement>(null);
  const [more, setMore] = useState({ left: false, right: false });

  // With 900px of tabs in a 400px viewport, scrolled by 0, nothing is hidden on the left and 500px
  // on the right, so only the right side gets an arrow. Differences of up to 1px are ignored, as
  // scroll positions can be fractions while the two widths are rounded.
  const measure = useEffectEvent(() => {
    const { scrollLeft = 0, scrollWidth = 0, clientWidth = 0 } = viewport.current ?? {};
    const left = !expanded && scrollLeft > 1;
    const right = !expanded && scrollWidth - clientWidth - scrollLeft > 1;
    // Runs on every scroll event, so a new object is set only if a side has changed. Otherwise
    // each event would render the row again.
    if (left !== more.left || right !== more.right) setMore({ left, right });
  });
  const reveal = useEffectEvent(
    (element: Element | null | undefined, behavior: ScrollBehavior = 'instant') => {
      const strip = viewport.current;
      if (!strip || !element || expanded) return;
      // A row that fits has no faded edges and needs no margin.
      const margin = strip.scrollWidth > strip.clientWidth ? EDGE_PX : 0;
      const frame = strip.getBoundingClientRect();
      const { left, right } = element.getBoundingClientRect();
      // In a viewport from 0 to 400, a tab from 390 to 460 gives before = 390 - 0 - 32 = 358 and
      // behind = 460 - 400 + 32 = 92, so the row scrolls on by 92px.
      const before = left - frame.left - margin;
      const behind = right - frame.right + margin;
      // The left edge is checked first, so a tab too wide for the viewport shows its beginning.
      if (before < 0) strip.scrollBy({ left: before, behavior });
      else if (behind > 0) strip.scrollBy({ left: behind, behavior });
    },
  );

  // The viewport's width when the observer last ran, or 0 before that.
  const width = useRef(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another tab stands elsewhere.
  useLayoutEffect(() => {
    // Another tab brings other cards. Measured in the next frame, all are laid out together, and only
    // once.
    const frame = requestAnimationFrame(() => {
      // The observer below measures the row first.
      if (!width.current) return;
      reveal(findSelected(viewport.current), smoothly());
      measure();
    });
    return () => cancelAnimationFrame(frame);
  }, [activeKey, expanded]);

  useLayoutEffect(() => {
    const strip = viewport.current;
    if (!strip || !line.current) return;
    const sizes = new ResizeObserver(() => {
      // Only another width of the viewport brings the selected tab back into view. If just the
      // tabs change, the user's scroll position is kept.
      if (strip.clientWidth !== width.current) reveal(findSelected(strip));
      width.current = strip.clientWidth;
      measure();
    });
    sizes.observe(strip);
    // A new or renamed tab changes the width of the line but not that of the viewport, so both are
    // observed.
    sizes.observe(line.current);
    const follow = ({ target }: FocusEvent) => reveal(target as Element);
    strip.addEventListener('focusin', follow);
    return () => {
      sizes.disconnect();
      strip.removeEventListener('focusin', follow);
    };
  }, []);

  const arrow = (side: 'left' | 'right') =>
    more[side] && (
      <button
        type="button"
        aria-label={t(
          side === 'left' ? 'pasteBoard.tabs.scrollLeft' : 'pasteBoard.tabs.scrollRight',
        )}
        onClick={() => {
          // Scrolls by 70% of the visible width, so some tabs stay in view: 280px of 400px. A very
          // narrow row still moves by 80px.
          const step = Math.max(80, (viewport.current?.clientWidth ?? 0) * 0.7);
          viewport.current?.scrollBy({
            left: side === 'left' ? -step : step,
            behavior: smoothly(),
          });
        }}
        // Without `not-group`: such a variant would make the browser compute the styles of all elements
        // that the pointer enters, even of whole boards.
        className={`absolute inset-y-0 flex w-8 items-center text-muted transition-opacity hover:text-ink motion-reduce:transition-none group-focus-within/strip:pointer-events-auto group-focus-within/strip:opacity-100 group-hover/strip:pointer-events-auto group-hover/strip:opacity-100 [@media(hover:hover)]:pointer-events-none [@media(hover:hover)]:opacity-0 ${side === 'left' ? 'left-0' : 'right-0 justify-end'}`}
      >
        {side === 'left' ? (
          <ChevronLeftIcon className="size-4" />
        ) : (
          <ChevronRightIcon className="size-4" />
        )}
      </button>
    );

  // A side with hidden tabs is transparent for its first 16px and opaque from 32px on. With 0 on
  // both sides, no mask is set at all.
  const start = more.left ? EDGE_PX : 0;
  const end = more.right ? EDGE_PX : 0;
  return (
    <div
      data-left={more.left}
      data-right={more.right}
      className={`group/strip relative min-w-0 ${className}`}
    >
      <div
        ref={viewport}
        onScroll={() => measure()}
        style={{
          maskImage:
            start || end
              ? `linear-gradient(90deg, transparent ${start / 2}px, #000 ${start}px calc(100% - ${end}px), transparent calc(100% - ${end / 2}px))`
              : undefined,
        }}
        className={
          expanded
            ? // Limited in height, so that hundreds of tabs leave room for the cards and the composer.
              'custom-scrollbar max-h-[30dvh] overflow-y-auto overscroll-y-contain'
            : 'overflow-x-auto overscroll-x-contain [scrollbar-width:none]'
        }
        {...props}
      >
        <div
          ref={line}
          className={`flex items-center gap-1 p-0.5 ${expanded ? 'flex-wrap' : 'w-max'}`}
        >
          {children}
        </div>
      </div>
      {arrow('left')}
      {arrow('right')}
    </div>
  );
}

const smoothly = () => (prefersReducedEffects() ? 'instant' : 'smooth');

const findSelected = (strip: Element | null) => strip?.querySelector('[aria-selected=true]');
