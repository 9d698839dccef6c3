import { memo } from 'react';
import type { TimerMode } from '../../records/timer/timerStatus';
import { CircularTimePicker } from './CircularTimePicker';
import { clampFocusMinutes } from './durationEditor';
import type { FocusTimer } from './useFocusTimer';

type DialFaceProps = {
  now: number;
  end: number | null;
  mode: TimerMode;
  readOnly: boolean;
  label: string | null;
  selectDuration: FocusTimer['selectDuration'];
};

/** The analog clock. Memoised, as drawing it is only worth it when a visible part has moved. */
export const DialFace = memo(function DialFace({
  now,
  end,
  mode,
  readOnly,
  label,
  selectDuration,
}: DialFaceProps) {
  return (
    <CircularTimePicker
      currentTime={new Date(now)}
      selectedTime={end === null ? null : new Date(end)}
      onTimeSelect={(time) => {
        // `now` is when the dial was drawn. The chosen length counts from the present moment instead.
        const ahead = Math.max(60_000, time.getTime() - now);
        selectDuration(clampFocusMinutes(ahead / 60_000, 1), Date.now() + ahead);
      }}
      color={mode === 'focus' ? 'indigo' : 'emerald'}
      readOnly={readOnly}
      centerLabel={label}
    />
  );
});
