/*
 * Spreads `total` stars evenly from 166 to 250 degrees, fills the first `lit` of them, and puts
 * small dots in the gaps. The label names `count`, which can be lower than `lit` because sleep and
 * mood can light stars too.
 */
import { useTranslation } from 'react-i18next';
import type { EnergyStats } from '../energyStats';
import { radarPoint } from './radarGeometry';

/** Stars on the part of the outer circle that has no slider. Each completed action lights one. */
export function RadarStars({ count, lit, total }: Pick<EnergyStats, 'count' | 'lit' | 'total'>) {
  const { t } = useTranslation();
  // `total` must be at least 2, or this divides by zero. Three stars lie at 166, 208 and 250.
  const stars = Array.from({ length: total }, (_, i) => 166 + (i * 84) / (total - 1));
  // A star at 166 removes the dots at 163, 166 and 169.
  const isFree = (dot: number) => stars.every((star) => Math.abs(star - dot) > 4);

  return (
    // biome-ignore lint/a11y/noInteractiveElementToNoninteractiveRole: Nothing in a drawing's group can be pressed.
    <g role="img" aria-label={t('cycleTracker.radar.completed', { count })}>
      {DOTS.filter(isFree).map((angle) => {
        const [cx, cy] = radarPoint(RADIUS, angle);
        return <circle key={angle} cx={cx} cy={cy} r={1.4} className="fill-line-strong" />;
      })}
      {stars.map((angle, i) => (
        <g key={angle} transform={`translate(${radarPoint(RADIUS, angle).join(' ')})`}>
          {i < lit ? (
            <path
              d="M0-7 2-2 7 0 2 2 0 7-2 2-7 0-2-2Z"
              fill="#facc15"
              stroke="#eab308"
              strokeLinejoin="round"
            />
          ) : (
            <circle r={5.5} className="fill-sunken stroke-line-strong" strokeWidth={1.4} />
          )}
        </g>
      ))}
    </g>
  );
}

const RADIUS = 148;
const DOTS = Array.from({ length: 35 }, (_, i) => 157 + 3 * i);
