/*
 * Draws a tile for each day, grouped into one focusable button per stage. Hovering with a mouse,
 * keyboard focus, a click, Enter and Space all report the stage through `inspect`. The parent
 * passes it back as `inspected`, which makes the tiles of that stage opaque. The tile of the
 * current day is opaque as well, and taller.
 */
import { useTranslation } from 'react-i18next';
import { getEnergyStage } from '../../../records/cycle/cycleEnergy';
import { getDetailedCyclePhase } from '../../../records/cycle/cyclePhase';
import type { CycleSettings } from '../../../records/cycle/cycleSettings';
import { RADAR_CENTER, radarArcPath, radarPoint } from './radarGeometry';
import { CYCLE_STAGE_COLORS, getStageLabel, type KnownStage } from './stages';

type CycleRingProps = {
  settings: CycleSettings;
  day: number | null;
  inspected: KnownStage | null;
  inspect: (stage: KnownStage) => void;
};

/** The days of the cycle, clockwise from the top. A plain ring if no phase is known. */
export function CycleRing({ settings, day, inspected, inspect }: CycleRingProps) {
  const { t } = useTranslation();
  if (getDetailedCyclePhase(day, settings) === 'unknown') {
    const [cx, cy] = RADAR_CENTER;
    return (
      <circle cx={cx} cy={cy} r={RADIUS} fill="none" className="stroke-line" strokeWidth={12} />
    );
  }

  const turn = 360 / settings.cycleLength;
  // Angle 0 is on the right, so -90 puts day 1 at the top. In a cycle of 28 days, day 8 starts a
  // quarter turn later, at 0.
  const startOf = (each: number) => (each - 1) * turn - 90;

  return groupDays(settings).map(([stage, days]) => (
    // biome-ignore lint/a11y/useSemanticElements: A drawing has no buttons.
    <g
      key={stage}
      role="button"
      tabIndex={0}
      aria-label={t('cycleTracker.radar.learnPhase', { phase: getStageLabel(stage, t) })}
      aria-expanded={stage === inspected}
      onPointerEnter={({ pointerType }) => pointerType !== 'touch' && inspect(stage)}
      // When the window is activated, the browser focuses the last clicked phase again: not a choice.
      onFocus={({ currentTarget }) => currentTarget.matches(':focus-visible') && inspect(stage)}
      onClick={() => inspect(stage)}
      onKeyDown={(event) => {
        // A `g` gets no click from the keyboard as a real button would. Preventing the default
        // also stops Space from scrolling the page.
        if (event.key !== 'Enter' && event.key !== ' ') return;
        event.preventDefault();
        inspect(stage);
      }}
      className="cycle-phase"
      fill={CYCLE_STAGE_COLORS[stage]}
      stroke={CYCLE_STAGE_COLORS[stage]}
      strokeWidth={2 * CORNER}
      strokeLinejoin="round"
    >
      <path
        d={radarArcPath(RADIUS, startOf(Math.min(...days)), startOf(Math.max(...days) + 1))}
        className="cycle-phase-grip"
      />
      {days.map((each) => (
        <path
          key={each}
          d={drawTile(startOf(each) + 1, startOf(each + 1) - 1, each === day ? 20 : 12)}
          opacity={each === day || stage === inspected ? 1 : 0.55}
        />
      ))}
    </g>
  ));
}

const RADIUS = 107;
const CORNER = 2.5;

/** The outline of a piece of the ring. A line in the same colour around it rounds its corners. */
function drawTile(start: number, end: number, height: number): string {
  // The stroke reaches `CORNER` beyond the outline, so both radii move in by as much. A height of
  // 12 gives 103.5 and 110.5, which the stroke widens to 101 and 113.
  const [inner, outer] = [RADIUS - height / 2 + CORNER, RADIUS + height / 2 - CORNER];
  // `CORNER` as an angle, about 1.34 degrees. The limit keeps `from` from passing `to` on narrow
  // tiles: with 120 days a tile spans 1 degree, so the inset is 0.5.
  const inset = Math.min((CORNER / RADIUS) * (180 / Math.PI), (end - start) / 2);
  const [from, to] = [start + inset, end - inset];
  return `${radarArcPath(outer, from, to)} L${radarPoint(inner, to).join(' ')} A${inner} ${inner} 0 0 0 ${radarPoint(inner, from).join(' ')}Z`;
}

/**
 * Days without a known stage get no tile. A Map keeps the order of insertion, so the groups, and
 * with them the tab order, follow the cycle.
 */
function groupDays(settings: CycleSettings): [KnownStage, number[]][] {
  const stages = new Map<KnownStage, number[]>();
  for (let day = 1; day <= settings.cycleLength; day++) {
    const stage = getEnergyStage(getDetailedCyclePhase(day, settings), settings.hasPMS);
    if (stage !== 'unknown') stages.set(stage, [...(stages.get(stage) ?? []), day]);
  }
  return [...stages];
}
