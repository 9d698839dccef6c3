/*
 * Shows the time as one large button and leaves all editing to the `editor` passed in. The text
 * comes from `timer` until a drag begins, then from the dragged choice, so it follows the pointer.
 * While a run is active, the button is disabled.
 */
import { useTranslation } from 'react-i18next';
import { formatSeconds } from '../../records/timer/timerStatus';
import { formatClock } from './durationEditor';
import { isRunning } from './timerRun';
import type { DurationEditor } from './useDurationEditor';
import type { FocusTimer } from './useFocusTimer';

type TimeDisplayProps = { timer: FocusTimer; editor: DurationEditor };

/** The digital time. A press opens the editor. Holding and dragging changes the length. */
export function TimeDisplay({ timer, editor }: TimeDisplayProps) {
  const { t } = useTranslation();
  const { state, now, remaining } = timer;
  const { dragged } = editor;
  // Without the label, a running timer's button is named by the time itself, which assistive
  // technology could not read under "set duration".
  const isFixed = isRunning(state);

  let time = state.showClock ? formatClock(now) : formatSeconds(remaining);
  if (dragged) {
    time = dragged.target
      ? formatClock(dragged.target)
      : `${dragged.minutes}${t('focusPill.minutes')}`;
  }
  return (
    <button
      type="button"
      ref={editor.display}
      disabled={isFixed}
      aria-label={isFixed ? undefined : t('focusPill.setDuration')}
      onClick={editor.open}
      {...editor.drag}
      className={`press select-none rounded-note px-2 font-semibold text-6xl text-ink tabular-nums [@media(max-height:220px)]:text-4xl tracking-tight [-webkit-touch-callout:none] ${
        dragged ? 'cursor-ew-resize!' : ''
      }`}
    >
      {time}
    </button>
  );
}
