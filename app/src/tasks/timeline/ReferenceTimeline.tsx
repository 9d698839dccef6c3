/*
 * Draws the history of a task as a line with marks, dates below it and a card with details for the
 * open mark. The measured width goes into the layout, which groups the entries into nodes with
 * positions in percent. The selection is the id of an entry, not of a mark, so it outlives a new
 * grouping. Mouse and keyboard use the buttons, while a touch is handled on the whole box and its
 * click is then swallowed.
 */
import {
  type MouseEvent,
  type PointerEvent,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { useTranslation } from 'react-i18next';
import { usePinnedHover } from '../../hooks/usePinnedHover';
import { dateOnlyFromDate, formatShortDateTime } from '../../utils/dateUtils';
import { ElapsedButton } from './ElapsedButton';
import type { TimelineEntry } from './getTimelineEntries';
import { LifecycleIcon } from './LifecycleIcon';
import { layoutReferenceTimeline } from './layoutReferenceTimeline';
import { isAnchor, TimelineEventCard } from './TimelineEventCard';
import { TimelinePopover } from './TimelinePopover';

type ReferenceTimelineProps = {
  entries: readonly TimelineEntry[];
  /** The number of days from the first entry to the last. */
  days: number;
};

/**
 * In pixels. It has to match the `top-3` of the drawn line, or the marks would stand beside it.
 */
const LINE_TOP = 12;
/**
 * The side padding of the box, `px-6`, which is 24 pixels on the left and 24 on the right.
 */
const SIDE_ROOM = 48;
const DATE_ROOM = 100;
const DATE_HEIGHT = 14;
const TAP_SLOP = 10;
const FINGER_WIDTH = 32;

/** A line with a mark for each day on which something happened. */
export function ReferenceTimeline({ entries, days }: ReferenceTimelineProps) {
  const { t, i18n } = useTranslation();
  const { selected, pinned, touch, close, select, toggle, events } = usePinnedHover<string>();
  const root = useRef<HTMLDivElement>(null);
  const box = useRef<HTMLDivElement>(null);
  // The start of a touch that may become a tap, or null for a mouse, a pen or a touch on the
  // details.
  const tap = useRef<PointerEvent>(null);
  // Used until the first measurement; equal to the fallback below, 368 - 48.
  const [width, setWidth] = useState(320);

  useLayoutEffect(() => {
    // `||` also replaces a width of 0, which an element without a layout reports. A box of 600
    // pixels gives 552 for the line, and the result is at least 1.
    const measure = () => setWidth(Math.max(1, (box.current?.offsetWidth || 368) - SIDE_ROOM));
    const sizes = new ResizeObserver(measure);
    // Measured once before the browser paints, so the assumed width does not flash up.
    measure();
    if (box.current) sizes.observe(box.current);
    return () => sizes.disconnect();
  }, []);

  // Reads the latest selection although the listener below is added only once.
  const closeFromOutside = useEffectEvent(({ target }: Event) => {
    if (selected && !root.current?.contains(target as Node)) close();
  });
  useEffect(() => {
    // Listens in the capture phase, so a press closes the details even if the element pressed
    // stops the event.
    document.addEventListener('pointerdown', closeFromOutside, true);
    return () => document.removeEventListener('pointerdown', closeFromOutside, true);
  }, []);

  const layout = layoutReferenceTimeline(entries, width);
  // A mark is named after its first entry. It can be opened if at least one of its entries is not
  // an anchor.
  const nodes = layout.nodes.map((node) => ({
    ...node,
    id: node.entries[0]?.id ?? '',
    canOpen: !node.entries.every(isAnchor),
  }));
  const dated = nodes.filter((node) => node.entries.some(isAnchor));
  const openable = nodes.filter(({ canOpen }) => canOpen);
  // Compares all entries, not just the first: when the line gets narrower and two marks merge, the
  // details stay open on the joint mark.
  const open = openable.find((node) => node.entries.some(({ id }) => id === selected));

  const at = open ? openable.indexOf(open) : -1;
  // Gives undefined at either end of the row, where there is no neighbour to go to.
  const goTo = (node: (typeof nodes)[number] | undefined) => node && (() => select(node.id));
  // Buttons for the previous and next mark are offered only if some mark is narrower than a finger
  // and there is more than one to open.
  const isCrowded = openable.length > 1 && openable.some(({ hitWidth }) => hitWidth < FINGER_WIDTH);
  const navigation =
    touch && pinned && isCrowded
      ? { onPrevious: goTo(openable[at - 1]), onNext: goTo(openable[at + 1]) }
      : undefined;

  // Marks may be too close together for a finger, so a tap opens the nearest one.
  const onPointerDown = (event: PointerEvent) => {
    // A touch on the details must reach their own buttons, so it does not count as a tap on the
    // line.
    const isOnDetail = (event.target as Element).closest('[data-node-detail]');
    tap.current = event.pointerType === 'touch' && !isOnDetail ? event : null;
  };
  const onPointerUp = ({ clientX, clientY }: PointerEvent<HTMLElement>) => {
    const start = tap.current;
    // A finger that moved further than 10 pixels was swiping: 6 across and 8 down is exactly 10
    // and still a tap.
    if (!start || Math.hypot(clientX - start.clientX, clientY - start.clientY) > TAP_SLOP) return;
    // Positions count from the inner edge of the padding. With the box at 100 and a width of 552,
    // a mark at 50% lies at 100 + 24 + 276 = 400.
    const left = (box.current?.getBoundingClientRect().left ?? 0) + SIDE_ROOM / 2;
    const distance = ({ position }: { position: number }) =>
      Math.abs(left + (width * position) / 100 - clientX);
    const [nearest] = nodes.toSorted((one, other) => distance(one) - distance(other));
    if (nearest) toggle(nearest.id, true);
  };
  // Runs in the capture phase, before the button under the finger, which would otherwise act on
  // the same tap again. Clicks by mouse or keyboard find `tap` empty and pass through.
  const swallowClickOfTap = (event: MouseEvent) => {
    if (!tap.current) return;
    tap.current = null;
    event.stopPropagation();
  };

  return (
    // biome-ignore lint/a11y: only listens to the buttons inside.
    <div
      ref={root}
      className="relative text-hint"
      onKeyDown={(event) => {
        // Escape is held back only while something is selected. Otherwise it goes on to whatever
        // surrounds the timeline, such as a dialog.
        if (event.key !== 'Escape' || !selected) return;
        event.stopPropagation();
        close();
      }}
    >
      {entries.length > 1 && <ElapsedButton entries={entries} days={days} />}
      <div
        ref={box}
        className="h-11 touch-manipulation px-6"
        onPointerDown={onPointerDown}
        onPointerUp={onPointerUp}
        onPointerCancel={() => {
          tap.current = null;
        }}
        onClickCapture={swallowClickOfTap}
      >
        <div className="relative h-full">
          <div className="absolute inset-x-0 top-3 h-px bg-line-strong" />
          {layout.breaks.map((position) => (
            <span
              key={position}
              data-ruler-break
              aria-hidden="true"
              style={{ left: `${position}%`, top: LINE_TOP }}
              className="absolute -translate-1/2 bg-surface px-0.5 text-faint"
            >
              ∕∕
            </span>
          ))}
          {nodes.map(({ id, entries: own, position, hitWidth, canOpen }) => {
            const label = own.map((entry) => entry.label).join('、');
            const isOpen = id === open?.id;
            const place = { left: `${position}%`, top: LINE_TOP };
            return canOpen ? (
              <button
                key={id}
                type="button"
                aria-label={label}
                aria-expanded={isOpen}
                style={{ ...place, width: hitWidth }}
                className="absolute grid h-8 -translate-1/2 place-items-center coarse:h-11"
                {...events(id)}
              >
                <NodeMark entries={own} isOpen={isOpen} />
              </button>
            ) : (
              <span
                key={id}
                role="img"
                aria-label={label}
                style={place}
                className="absolute -translate-1/2"
              >
                <NodeMark entries={own} isOpen={false} />
              </span>
            );
          })}
          {dated.map(({ id, entries: own, position }, index) => {
            const day = dateOnlyFromDate(own[0]?.date);
            // Minus infinity makes the first date count as far from any other, so it stays on the
            // upper row.
            const former = dated[index - 1]?.position ?? Number.NEGATIVE_INFINITY;
            // Dates that would overlap stand below each other.
            const isNear = ((position - former) * width) / 100 < DATE_ROOM;
            // At a width of 552, dates at 50% and 60% are 55.2 pixels apart, less than 100, so the
            // second one moves down to 12 + 14 = 26.
            const offset = LINE_TOP + (isNear ? DATE_HEIGHT : 0);
            return (
              <TimelinePopover key={id} position={position} offset={offset} below plain>
                <time dateTime={day}>{formatShortDateTime(day, i18n.language)}</time>
              </TimelinePopover>
            );
          })}
          {open && (
            <TimelineEventCard
              position={open.position}
              offset={LINE_TOP}
              entries={open.entries}
              role="region"
              label={t('pasteBoard.links.openTask')}
              pinned={pinned !== null}
              navigation={navigation}
            />
          )}
        </div>
      </div>
    </div>
  );
}

/**
 * The mark itself, without any behaviour. Several entries show their number, a cancel or restore
 * its icon, and any other single entry a dot.
 */
function NodeMark({ entries, isOpen }: { entries: readonly TimelineEntry[]; isOpen: boolean }) {
  const [first] = entries;
  if (entries.length > 1) {
    return (
      <span
        aria-hidden="true"
        className={`grid h-4 min-w-4 place-items-center rounded-full px-1 font-medium tabular-nums ring-2 ring-surface ${
          isOpen ? 'bg-accent-soft text-accent-ink' : 'bg-sunken text-muted'
        }`}
      >
        {entries.length}
      </span>
    );
  }
  if (first?.type === 'cancelled' || first?.type === 'restored') {
    return (
      <span className="rounded-full bg-surface p-0.5">
        <LifecycleIcon type={first.type} />
      </span>
    );
  }
  const isSmall = first && isAnchor(first);
  // The open state goes before the size, so an open mark has the accent colour in any case.
  const color = isOpen ? 'bg-accent' : isSmall ? 'bg-faint' : 'bg-muted';
  return (
    <span
      className={`block rounded-full ring-2 ring-surface ${color} ${isSmall ? 'size-1.5' : 'size-2'}`}
    />
  );
}
