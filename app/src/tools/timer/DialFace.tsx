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

/** The analog face. It is drawn anew only when something moves that can be seen. */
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
        // The clock went on since the dial was drawn.
        const ahead = Math.max(60_000, time.getTime() - now);
        selectDuration(clampFocusMinutes(ahead / 60_000, 1), Date.now() + ahead);
      }}
      color={mode === 'focus' ? 'indigo' : 'emerald'}
      readOnly={readOnly}
      centerLabel={label}
    />
  );
});
