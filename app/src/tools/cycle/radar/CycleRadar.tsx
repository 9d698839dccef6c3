/*
 * Draws the cycle chart and holds one piece of state, the phase being inspected. The ring sets it
 * through `inspect`, gets it back to highlight that phase, and the same value opens the
 * description below the chart. Leaving with a mouse, moving the focus out, Escape and the close
 * button all reset it to null. The sliders and the centre share `checkIn`, so the centre can show
 * what a slider has just changed.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { CycleStage } from '../../../records/cycle/cycleEnergy';
import type { CycleSettings } from '../../../records/cycle/cycleSettings';
import type { EnergyStats } from '../energyStats';
import type { CheckIn } from '../useCheckIn';
import { CycleRing } from './CycleRing';
import { PhaseInfo } from './PhaseInfo';
import { RadarCenter } from './RadarCenter';
import { RadarSlider } from './RadarSlider';
import { RadarStars } from './RadarStars';
import { RADAR_VIEW_BOX } from './radarGeometry';
import type { KnownStage } from './stages';
import './radar.css';

type CycleRadarProps = {
  settings: CycleSettings;
  day: number | null;
  daysLate: number;
  stage: CycleStage;
  checkIn: CheckIn;
  stats: EnergyStats;
};

/** The cycle as a ring, with sliders for sleep and mood and a star for each action around it. */
export function CycleRadar({ settings, day, daysLate, stage, checkIn, stats }: CycleRadarProps) {
  const { t } = useTranslation();
  const [inspected, inspect] = useState<KnownStage | null>(null);
  // The state survives while the stage is unknown, but it must not open a description then,
  // because the ring may have no phases to leave.
  const shown = stage === 'unknown' ? null : inspected;
  const close = () => inspect(null);

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: these events come from the controls inside.
    <div
      onBlur={({ currentTarget, relatedTarget }) => {
        // `relatedTarget` is what receives the focus, or null if nothing here does.
        // `contains(null)` is false, so that closes too, while moving from one phase to the next
        // does not.
        if (!currentTarget.contains(relatedTarget)) close();
      }}
      onKeyDown={(event) => {
        // With no description open, Escape keeps its default action.
        if (event.key !== 'Escape' || !shown) return;
        event.preventDefault();
        close();
      }}
      onPointerLeave={({ pointerType }) => pointerType !== 'touch' && close()}
      className={`relative ${SIZE}`}
    >
      <div className="absolute inset-y-0 left-1/2 aspect-[390/355] -translate-x-1/2">
        <svg
          viewBox={RADAR_VIEW_BOX}
          aria-label={t('cycleTracker.radar.radarLabel')}
          className="size-full select-none"
        >
          <CycleRing settings={settings} day={day} inspect={inspect} inspected={shown} />
          <RadarSlider kind="sleep" checkIn={checkIn} />
          <RadarSlider kind="mood" checkIn={checkIn} />
          <RadarStars {...stats} />
        </svg>
        <RadarCenter day={day} daysLate={daysLate} stage={stage} checkIn={checkIn} />
      </div>
      {shown && <PhaseInfo stage={shown} onClose={close} />}
    </div>
  );
}

/** The chart takes the height that the module leaves, but is always 170 to 340 pixels wide. */
const SIZE =
  'my-[7px] min-h-[calc(min(100cqw,170px)*355/390)] max-h-[calc(min(100cqw,340px)*355/390)] flex-[1_1_0]';
