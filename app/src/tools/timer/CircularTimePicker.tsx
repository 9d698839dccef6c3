/*
 * Draws a twelve-hour dial and turns presses, drags and keys into an end time. Pointer and
 * keyboard both arrive at a number of minutes from `currentTime`, which `select` converts to a
 * date for the caller. The chosen time is not kept here: it has to come back as `selectedTime`
 * before the hand moves. In read-only mode the same drawing is a labelled image without handlers.
 */
import { type KeyboardEvent, type PointerEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { getDialAngle, getDialMinutes, getDialPoint, getDialSector } from './dial';
import { formatClock } from './durationEditor';

type CircularTimePickerProps = {
  /**
   * The start from which all minutes are counted. The dial does not run by itself and moves only
   * when this changes.
   */
  currentTime: Date;
  selectedTime?: Date | null;
  /**
   * Called during a drag as well, not just at its end.
   */
  onTimeSelect?: (time: Date) => void;
  color?: string;
  readOnly?: boolean;
  /** Replaces the time below the centre. */
  centerLabel?: string | null;
};

/** A clock on which the user sets the end of the next run, up to twelve hours ahead. */
export function CircularTimePicker({
  currentTime,
  selectedTime = null,
  onTimeSelect,
  color = 'indigo',
  readOnly = false,
  centerLabel,
}: CircularTimePickerProps) {
  const { t } = useTranslation();
  const [isDragging, setDragging] = useState(false);
  const now = getDialAngle(currentTime);
  // Either 'full', a path or nothing. A full turn needs a circle of its own, as an SVG arc that
  // ends where it starts is not drawn.
  const sector = getDialSector(currentTime, selectedTime, FACE);
  const label = centerLabel ?? formatClock(currentTime.getTime());
  const end = selectedTime ? formatClock(selectedTime.getTime()) : '';
  const hand = HANDS[color] ?? HANDS.indigo;

  const select = (minutes: number) =>
    onTimeSelect?.(new Date(currentTime.getTime() + minutes * 60_000));
  const point = (event: PointerEvent, isDragging: boolean) => {
    // The element with the handlers, not the part of the drawing under the pointer, so the centre
    // is always that of the dial.
    const { left, top, width, height } = event.currentTarget.getBoundingClientRect();
    const [x, y] = [event.clientX - left - width / 2, event.clientY - top - height / 2];
    // atan2 counts from the right, while the dial counts from the top. Adding 450 makes the
    // quarter turn and keeps the sum positive: straight up gives -90 + 450 = 360, so 0, and left
    // gives 180 + 450 = 630, so 270.
    const pointer = ((Math.atan2(y, x) * 180) / Math.PI + 450) % 360;
    select(getDialMinutes(pointer, now, isDragging));
  };
  const stop = () => setDragging(false);

  const ahead = selectedTime ? (selectedTime.getTime() - currentTime.getTime()) / 60_000 : 0;
  // An end in the past counts as 0, and one beyond twelve hours as 720.
  const minutes = Math.max(0, Math.min(LONGEST, Math.round(ahead)));
  const press = (event: KeyboardEvent) => {
    // Keys without a meaning here leave the value as it is and return before preventDefault, so
    // that Tab and others keep working.
    const target = { Home: 1, End: LONGEST }[event.key] ?? minutes + (STEPS[event.key] ?? 0);
    if (target === minutes) return;
    event.preventDefault();
    // A choice is at least one minute ahead: Page Down at 10 minutes gives -5 and selects 1. The
    // value 0 only stands for no end ahead.
    select(Math.max(1, Math.min(LONGEST, target)));
  };

  const meaning = readOnly
    ? { role: 'img', 'aria-label': [label, end].filter(Boolean).join(' → ') }
    : {
        role: 'slider',
        tabIndex: 0,
        'aria-label': t('focusPill.endTime'),
        'aria-valuemin': 0,
        'aria-valuemax': LONGEST,
        'aria-valuenow': minutes,
        'aria-valuetext': end || label,
        onKeyDown: press,
        onPointerDown: (event: PointerEvent) => {
          if (event.button !== 0) return;
          setDragging(true);
          // The new state is not visible until the next render, so the flag is passed by hand.
          point(event, false);
        },
        onPointerMove: (event: PointerEvent) => isDragging && point(event, true),
        onPointerUp: stop,
        onPointerCancel: stop,
        onPointerLeave: stop,
      };

  return (
    <div
      {...meaning}
      className={`size-full select-none rounded-full ${readOnly ? '' : 'cursor-pointer touch-none'}`}
    >
      <svg aria-hidden viewBox="0 0 200 200">
        <circle cx={100} cy={100} r={90} className="fill-none stroke-line" strokeWidth={2} />
        <circle cx={100} cy={100} r={FACE} className="fill-surface stroke-line" />
        {sector === 'full' ? (
          <circle cx={100} cy={100} r={FACE} className={SECTORS[color] ?? OTHER_SECTOR} />
        ) : (
          sector && <path d={sector} className={SECTORS[color] ?? OTHER_SECTOR} />
        )}
        {HOURS.map((hour) => {
          // An hour is 30 degrees. 3 lies at 90, and 12 at 360, which is the top.
          const [x, y] = getDialPoint(68, hour * 30);
          const [[x1, y1], [x2, y2]] = [getDialPoint(85, hour * 30), getDialPoint(FACE, hour * 30)];
          return (
            <g key={hour}>
              <line x1={x1} y1={y1} x2={x2} y2={y2} className="stroke-faint" strokeWidth={1.5} />
              <text x={x} y={y} className={`${CENTERED} fill-muted font-medium`} fontSize={10}>
                {hour}
              </text>
            </g>
          );
        })}
        <g style={{ rotate: `${now}deg` }} className="origin-center">
          <line
            x1={100}
            y1={100}
            x2={100}
            y2={100 - FACE}
            className="stroke-muted"
            strokeWidth={1.5}
            strokeDasharray="3 3"
          />
          <circle cx={100} cy={100 - FACE} r={3} className="fill-muted" />
        </g>
        {selectedTime && !readOnly && (
          <g
            style={{ rotate: `${getDialAngle(selectedTime)}deg` }}
            className={`origin-center ${hand} ${isDragging ? '' : 'transition-[rotate] duration-75 motion-reduce:transition-none'}`}
          >
            <line
              x1={100}
              y1={100}
              x2={100}
              y2={100 - FACE}
              stroke="currentColor"
              strokeWidth={2.5}
            />
            <circle
              cx={100}
              cy={100 - FACE}
              r={8}
              fill="currentColor"
              className="stroke-surface"
              strokeWidth={2}
            />
            <circle cx={100} cy={100 - FACE} r={2} fill="white" />
          </g>
        )}
        <circle cx={100} cy={100} r={4} className="fill-ink" />
        <text
          x={100}
          y={135}
          className={`${CENTERED} fill-ink font-semibold tabular-nums`}
          fontSize={20}
        >
          {label}
        </text>
      </svg>
    </div>
  );
}

/**
 * The radius of the face in units of the 200 by 200 drawing. Sector, ticks and hands all end at
 * it.
 */
const FACE = 80;
/**
 * Twelve hours in minutes, one full turn of the dial.
 */
const LONGEST = 720;
const HOURS = [12, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11];
const STEPS: Record<string, number> = {
  ArrowUp: 1,
  ArrowRight: 1,
  ArrowDown: -1,
  ArrowLeft: -1,
  PageUp: 15,
  PageDown: -15,
};

const CENTERED = '[dominant-baseline:central] [text-anchor:middle]';

/**
 * The class names are written out in full because Tailwind finds them by scanning the source and
 * would miss names put together at run time.
 */
const SECTORS: Record<string, string> = {
  indigo: 'fill-indigo-500/40',
  emerald: 'fill-emerald-500/40',
};
/**
 * For colours without an entry above, such as violet.
 */
const OTHER_SECTOR = 'fill-amber-500/40';
const HANDS: Record<string, string> = {
  indigo: 'text-indigo-500',
  emerald: 'text-emerald-500',
  violet: 'text-violet-500',
  blue: 'text-blue-500',
  teal: 'text-teal-500',
};
