/*
 * Draws the number of the shown task and a button that asks for another. It keeps no state: the
 * caller owns both the number and the random choice.
 */
import { RotateCwIcon } from 'lucide-react';
import { useTranslation } from 'react-i18next';

/**
 * `index` goes into the translated text unchanged, so the caller decides whether counting starts
 * at 0 or 1.
 */
type SoloFooterProps = { className: string; index: number; onPick: () => void };

/** Stands below the one task that solo focus shows, and picks another one at random. */
export function SoloFooter({ className, index, onPick }: SoloFooterProps) {
  const { t } = useTranslation();
  return (
    <div
      className={`flex items-center justify-between gap-2 px-1 text-muted text-note ${className}`}
    >
      <span className="tabular-nums">{t('brainDump.focusingNth', { index })}</span>
      <button
        type="button"
        onClick={onPick}
        className="touch-target press inline-flex items-center gap-1.5 rounded-control px-2 py-1 font-medium hover:text-accent-ink"
      >
        <RotateCwIcon className="size-3.5" />
        {t('brainDump.randomPick')}
      </button>
    </div>
  );
}
