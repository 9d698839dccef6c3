/*
 * Covers its positioned ancestor with the result of an ended run and one button to confirm it. The
 * mode of the alert selects the icon, the colours and the texts. Nothing is stored or cleared
 * here: the parent does that in `onConfirm`, and decides how long the cover stays.
 */
import { CoffeeIcon, TargetIcon } from 'lucide-react';
import { useTranslation } from 'react-i18next';
import type { TimerAlert } from '../../records/timer/readAlert';
import { formatSeconds } from '../../records/timer/timerStatus';
import { Button } from '../../ui/Button';

type TimerAlertCoverProps = { alert: TimerAlert; onConfirm: () => void };

/** The alert at the end of a run. It covers the module until the user confirms it. */
export function TimerAlertCover({ alert, onConfirm }: TimerAlertCoverProps) {
  const { t } = useTranslation();
  // Only focus shows its actual time, and only if that is a finite number, so a missing value
  // hides the line.
  const isFocus = alert.mode === 'focus';
  const ModeIcon = MODE_ICONS[alert.mode];
  return (
    <div className="absolute inset-0 grid place-content-center justify-items-center gap-1 rounded-[inherit] bg-surface p-5 text-center transition-opacity duration-(--motion-enter) starting:opacity-0">
      <span
        className={`mb-3 grid size-16 place-items-center rounded-full ${isFocus ? 'bg-accent-soft text-accent-ink' : 'bg-success-soft text-success-ink'}`}
      >
        <ModeIcon aria-hidden className="size-7" />
      </span>
      <p role="status" className="font-semibold text-xl">
        {t(isFocus ? 'focusPill.focusFinished' : 'focusPill.breakFinished')}
      </p>
      {isFocus && Number.isFinite(alert.actualSeconds) && (
        <p className="text-muted text-note tabular-nums">
          {t('focusPill.actualFocusTime')} · {formatSeconds(alert.actualSeconds)}
        </p>
      )}
      <p className="text-muted text-note">
        {t(isFocus ? 'focusPill.focusAlertBody' : 'focusPill.breakAlertBody')}
      </p>
      <Button
        look={alert.mode}
        className="mt-4"
        onClick={(event) => {
          // The click must not reach handlers of the elements around the cover, which would take
          // confirming for a press on them.
          event.stopPropagation();
          onConfirm();
        }}
      >
        {t('common.confirm')}
      </Button>
    </div>
  );
}

/**
 * Read only while rendering, after the module has loaded, so it may stand below the component.
 */
export const MODE_ICONS = { focus: TargetIcon, break: CoffeeIcon };
