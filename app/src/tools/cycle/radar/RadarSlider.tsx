/*
 * Renders one slider, whose level lives in the shared `checkIn`. Keys set a level directly through
 * `setLevel`, while a pointer goes through `grab`, then `drag` for each position, then `release`.
 * The markup gives the knob no position: the stylesheet receives the level and both end angles as
 * custom properties.
 */
import { BedIcon, FrownIcon, MehIcon, MoonStarIcon, SmileIcon } from 'lucide-react';
import type { CSSProperties, KeyboardEvent, PointerEvent } from 'react';
import { useTranslation } from 'react-i18next';
import type { CheckIn } from '../useCheckIn';
import { clampLevel, getLevelAt, LEVELS, type LevelKind, RADAR_SLIDER_ARCS } from './levels';
import { radarArcPath } from './radarGeometry';

type RadarSliderProps = { kind: LevelKind; checkIn: CheckIn };

/** A slider for sleep or mood that runs along the outer circle of the radar. */
export function RadarSlider({ kind, checkIn }: RadarSliderProps) {
  const { t } = useTranslation();
  const { levels, dragged, setLevel, grab, drag, release } = checkIn;
  const level = levels[kind];
  const { name, values } = LEVELS[kind];
  const [first, last] = RADAR_SLIDER_ARCS[kind];
  const arc = radarArcPath(SLIDER_RADIUS, first, last);
  const LevelIcon = ICONS[kind][level];

  const follow = ({ currentTarget, clientX, clientY }: PointerEvent<SVGGElement>) => {
    // The inverse matrix turns window pixels into units of the view box, whatever size the chart
    // has on screen. Without a matrix the position is dropped.
    const toChart = currentTarget.getScreenCTM()?.inverse();
    if (toChart)
      drag(kind, getLevelAt(kind, new DOMPoint(clientX, clientY).matrixTransform(toChart)));
  };

  return (
    <g
      role="slider"
      tabIndex={0}
      data-radar-slider={kind}
      aria-label={t(name).trim()}
      aria-valuemin={0}
      aria-valuemax={2}
      aria-valuenow={level}
      aria-valuetext={t(values[level])}
      className="radar-slider outline-none"
      style={{ '--level': level, '--first': first, '--last': last } as CSSProperties}
      data-dragged={dragged === kind || undefined}
      onKeyDown={(event: KeyboardEvent) => {
        // Other keys end up as NaN and keep their default action. An arrow may step past the end,
        // which `clampLevel` corrects: ArrowRight at level 2 gives 3, and so 2 again.
        const next = { Home: 0, End: 2 }[event.key] ?? level + (STEPS[event.key] ?? Number.NaN);
        if (Number.isNaN(next)) return;
        event.preventDefault();
        setLevel(kind, clampLevel(next));
      }}
      onPointerDown={(event) => {
        // Ignores other mouse buttons and further fingers, so they cannot start a second drag.
        if (event.button !== 0 || !event.isPrimary) return;
        event.preventDefault();
        event.currentTarget.focus({ preventScroll: true });
        // Keeps the moves coming when the pointer strays from the arc. However the capture ends,
        // `onLostPointerCapture` then calls `release`.
        event.currentTarget.setPointerCapture(event.pointerId);
        grab(kind);
        // Reports the pressed position too, so a press without a move also counts.
        follow(event);
      }}
      onPointerMove={(event) => {
        // Moves arrive while merely hovering as well, and those must not change the level.
        if (event.currentTarget.hasPointerCapture(event.pointerId)) follow(event);
      }}
      onLostPointerCapture={release}
    >
      <path d={arc} className="radar-slider-track" />
      <path d={arc} pathLength={100} className="radar-slider-fill" />
      <path d={arc} className="radar-slider-grip" />
      <g className="radar-slider-knob">
        <circle r={27} className="radar-slider-focus" />
        <circle r={23} className="fill-surface" stroke="currentColor" strokeWidth={2} />
        <LevelIcon aria-hidden x={-12} y={-12} size={24} strokeWidth={1.7} />
      </g>
    </g>
  );
}

const SLIDER_RADIUS = 148;

const STEPS: Record<string, number> = { ArrowRight: 1, ArrowUp: 1, ArrowLeft: -1, ArrowDown: -1 };

const ICONS = {
  sleep: [BedIcon, MoonStarIcon, MoonStarIcon],
  mood: [FrownIcon, MehIcon, SmileIcon],
} as const;
