import { useTranslation } from 'react-i18next';
import { type CycleStage, getEnergyStage } from '../../../records/cycle/cycleEnergy';
import { getDetailedCyclePhase } from '../../../records/cycle/cyclePhase';
import type { CycleSettings } from '../../../records/cycle/cycleSettings';
import { RADAR_CENTER, radarArcPath } from '../radarGeometry';
import { CYCLE_STAGE_COLORS, getStageLabel } from './stages';

type CycleRingProps = {
  settings: CycleSettings;
  day: number | null;
  inspected: CycleStage | null;
  inspect: (stage: CycleStage) => void;
};

/** The days of a cycle, clockwise from the top. Where no phase is known the ring is plain. */
export function CycleRing({ settings, day, inspected, inspect }: CycleRingProps) {
  const { t } = useTranslation();
  if (getDetailedCyclePhase(day, settings) === 'unknown') {
    const [cx, cy] = RADAR_CENTER;
    return (
      <circle {...{ cx, cy }} r={RADIUS} fill="none" className="stroke-line" strokeWidth={12} />
    );
  }

  const turn = 360 / settings.cycleLength;
  const arc = (first: number, last: number, gap: number) =>
    radarArcPath(RADIUS, (first - 1) * turn - 90 + gap, last * turn - 90 - gap);

  return groupDays(settings).map(([stage, days]) => (
    // biome-ignore lint/a11y/useSemanticElements: A drawing has no buttons.
    <g
      key={stage}
      role="button"
      tabIndex={0}
      aria-label={t('cycleTracker.radar.learnPhase', { phase: getStageLabel(stage, t) })}
      aria-expanded={stage === inspected}
      onPointerEnter={({ pointerType }) => pointerType !== 'touch' && inspect(stage)}
      onFocus={() => inspect(stage)}
      onClick={() => inspect(stage)}
      onKeyDown={(event) => {
        if (event.key !== 'Enter' && event.key !== ' ') return;
        event.preventDefault();
        inspect(stage);
      }}
      className="cycle-phase"
      fill="none"
      stroke={CYCLE_STAGE_COLORS[stage]}
    >
      <path d={arc(Math.min(...days), Math.max(...days), 0)} className="cycle-phase-grip" />
      {days.map((each) => (
        <path
          key={each}
          d={arc(each, each, 1)}
          strokeWidth={each === day ? 20 : 12}
          opacity={each === day || stage === inspected ? 1 : 0.55}
        />
      ))}
    </g>
  ));
}

const RADIUS = 107;

function groupDays(settings: CycleSettings): [CycleStage, number[]][] {
  const stages = new Map<CycleStage, number[]>();
  for (let day = 1; day <= settings.cycleLength; day++) {
    const stage = getEnergyStage(getDetailedCyclePhase(day, settings), settings.hasPMS);
    stages.set(stage, [...(stages.get(stage) ?? []), day]);
  }
  stages.delete('unknown');
  return [...stages];
}
