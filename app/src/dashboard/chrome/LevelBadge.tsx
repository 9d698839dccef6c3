/*
 * Draws the level as a round button, with a progress bar beside it on wider screens and a tooltip
 * above. The tooltip stays in the page and is shown by styles alone, while the pointer is over the
 * group or the focus is within it, so the component holds no state. The figures come as separate
 * props, so memo compares each of them and skips the render if none has changed, even when the
 * caller builds a new object.
 */
import { memo, useId } from 'react';
import { useTranslation } from 'react-i18next';
import { ProgressBar } from '../../ui/ProgressBar';
import type { Level } from '../useLevel';

/** The user's level. A press or the pointer shows details. */
export const LevelBadge = memo(function LevelBadge({
  level,
  xpIntoLevel,
  levelCost,
  daysActive,
  archivedCount,
  likedCount,
}: Level) {
  const { t } = useTranslation();
  // Ties the button to its tooltip for screen readers, and stays unique if the badge is on the
  // page more than once.
  const id = useId();
  // The bar and the tooltip's last line use the same two figures, such as 15 of 72, so nothing is
  // lost where the bar is hidden.
  return (
    <div className="group relative flex items-center">
      <button
        type="button"
        aria-label={`${t('xp.level')} ${level}`}
        aria-describedby={id}
        // Safari does not focus a pressed button, and the details show only while it has the focus.
        onClick={(event) => event.currentTarget.focus()}
        className="grid size-11 place-items-center rounded-full"
      >
        <span className="grid h-8 min-w-8 place-items-center rounded-full bg-clay-soft px-1.5 font-bold text-clay-ink text-note tabular-nums">
          {level}
        </span>
      </button>
      <div className="w-24 pe-2 max-sm:hidden">
        <span
          aria-hidden="true"
          className="block font-bold text-[9px] text-muted uppercase tracking-widest"
        >
          {t('nav.xp.brainPower')}
        </span>
        <ProgressBar
          label={t('nav.xp.brainPower')}
          value={xpIntoLevel}
          max={levelCost}
          className="h-1 text-clay"
        />
      </div>
      <div
        id={id}
        role="tooltip"
        className="pointer-events-none invisible absolute bottom-full left-1/2 mb-4 -translate-x-1/2 translate-y-1 whitespace-nowrap rounded-note border border-line bg-raised px-4 py-3 text-center text-hint text-muted tabular-nums opacity-0 shadow-popover transition-[opacity,translate,visibility] group-hover:visible group-hover:translate-y-0 group-hover:opacity-100 group-focus-within:visible group-focus-within:translate-y-0 group-focus-within:opacity-100"
      >
        <p>{t('nav.xp.daysActive', { count: daysActive })}</p>
        <p>
          {t('nav.xp.tasksAchieved', { count: archivedCount })}{' '}
          {t('nav.xp.keepAchieving', { count: likedCount })}
        </p>
        <p className="font-semibold text-clay-ink">
          {t('nav.xp.nextLevel', { current: xpIntoLevel, total: levelCost })}
        </p>
      </div>
    </div>
  );
});
