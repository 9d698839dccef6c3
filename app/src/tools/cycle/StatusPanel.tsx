import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { NubbletAvatar } from '../../content/mascot/NubbletAvatar';
import { ProgressBar } from '../../ui/ProgressBar';
import { type EnergyStats, energyAvatarExpression } from './energyStats';
import { clampLevel, LEVELS } from './radar/levels';
import type { CheckIn } from './useCheckIn';

type StatusPanelProps = { checkIn: CheckIn; stats: EnergyStats; onShowActions: () => void };

/** Bars as in a game: completed actions and a good night give points. */
export function StatusPanel({ checkIn, stats, onShowActions }: StatusPanelProps) {
  const { t } = useTranslation();
  const { levels, setLevel } = checkIn;
  const expression = energyAvatarExpression(levels.sleep, levels.mood, stats.mp);
  const [resting, setResting] = useState('');
  const isMoving = resting !== expression;

  useEffect(() => {
    if (!isMoving) return;
    const timer = setTimeout(() => setResting(expression), SWAY_MS);
    return () => clearTimeout(timer);
  }, [expression, isMoving]);

  return (
    <div
      // After each change and when the pointer comes, the mascot moves for a moment only, since an
      // endless animation would keep the processor busy.
      onPointerEnter={() => setResting('')}
      className="flex flex-none flex-col gap-2 @lg:w-100 @lg:self-center"
    >
      <div className="flex items-center gap-3">
        <div className="hr-avatar size-14 shrink-0">
          <NubbletAvatar
            expression={expression}
            animated={isMoving}
            label={t(`cycleTracker.radar.expressions.${expression}`)}
          />
        </div>
        {/* The third row is kept for the count of actions, so nothing moves when it appears. */}
        <div className="grid grow grid-cols-[auto_1fr_auto] grid-rows-3 items-center gap-x-2 gap-y-1 text-hint text-muted">
          <StatusBar
            name="HP"
            label={t('cycleTracker.radar.hp')}
            value={stats.hp}
            look="text-[#fb7185]"
          />
          <StatusBar
            name="MP"
            label={t('cycleTracker.radar.mp')}
            value={stats.mp}
            look="text-[#818cf8]"
          />
          {stats.count > 0 && (
            <button
              type="button"
              onClick={onShowActions}
              className="press touch-target col-start-2 justify-self-start rounded-sm font-medium text-accent-ink"
            >
              {t('cycleTracker.radar.completed', { count: stats.count })}
            </button>
          )}
        </div>
      </div>
      <div className="flex flex-wrap items-center gap-1.5 text-hint">
        <span className="text-muted">{t('cycleTracker.radar.feelings')}</span>
        {(['sleep', 'mood'] as const).map((kind) => {
          const level = levels[kind];
          return (
            <button
              key={kind}
              type="button"
              onClick={() => setLevel(kind, clampLevel((level + 1) % 3))}
              className={BUTTON}
            >
              {t(LEVELS[kind].name)}
              {/* All values lie on top of each other, so the button is as wide as the longest. */}
              <b className="inline-grid font-semibold *:[grid-area:1/1]">
                {LEVELS[kind].values.map((value, of) => (
                  <span key={value} className={of === level ? '' : 'invisible'}>
                    {t(value)}
                  </span>
                ))}
              </b>
            </button>
          );
        })}
      </div>
    </div>
  );
}

/** The length of the mascot's movement, after which it is back at its first position. */
const SWAY_MS = 6400;

const BUTTON = 'press touch-target whitespace-pre rounded-full bg-sunken px-2 py-1';

type StatusBarProps = { name: string; label: string; value: number; look: string };

function StatusBar({ name, label, value, look }: StatusBarProps) {
  return (
    <>
      <span aria-hidden title={label}>
        {name}
      </span>
      <ProgressBar
        label={label}
        value={value}
        max={100}
        className={`${look} motion-safe:[--motion-enter:420ms]`}
      />
      <span aria-hidden className="min-w-[2ch] text-end tabular-nums">
        {value}
      </span>
    </>
  );
}
