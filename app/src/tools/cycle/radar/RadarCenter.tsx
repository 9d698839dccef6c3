import { useLayoutEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import type { CycleStage } from '../../../records/cycle/cycleEnergy';
import type { CheckIn } from '../useCheckIn';
import { LEVELS } from './levels';
import { getStageLabel } from './stages';

type RadarCenterProps = {
  day: number | null;
  daysLate: number;
  stage: CycleStage;
  checkIn: CheckIn;
};

/** The day and phase of the cycle. For a moment after a slider moved, its new value instead. */
export function RadarCenter({ day, daysLate, stage, checkIn }: RadarCenterProps) {
  const { t } = useTranslation();
  const { shownKind, levels } = checkIn;
  const level = shownKind && LEVELS[shownKind].values[levels[shownKind]];
  const place = daysLate
    ? t('cycleTracker.radar.overdue', { count: daysLate })
    : getStageLabel(stage, t);

  return (
    <div className="pointer-events-none absolute inset-0 m-auto grid h-min w-[44%] justify-items-center text-center [container-type:inline-size]">
      {day && <p className="text-hint text-muted tabular-nums">D{day}</p>}
      <FittedLine text={level ? t(level) : place} />
      {shownKind && <p className="text-hint text-muted">{t(LEVELS[shownKind].name)}</p>}
    </div>
  );
}

/** A line as large as its box allows. A text that would become too small breaks into two lines. */
function FittedLine({ text }: { text: string }) {
  const line = useRef<HTMLParagraphElement>(null);
  useLayoutEffect(() => {
    const { current } = line;
    current?.style.setProperty('--text-width', String(measure(text, current)));
  }, [text]);
  return (
    <p
      ref={line}
      className="text-balance font-semibold text-[clamp(12px,calc(99cqw/var(--text-width)),19px)] leading-tight"
    >
      {text}
    </p>
  );
}

/** The width of a text relative to its font size. */
function measure(text: string, line: HTMLElement): number {
  const context = document.createElement('canvas').getContext('2d');
  if (!context) return 1;
  context.font = `600 100px ${getComputedStyle(line).fontFamily}`;
  return context.measureText(text).width / 100;
}
