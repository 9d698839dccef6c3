import { type MouseEvent, type PointerEvent, useEffect, useRef } from 'react';
import {
  EnergyActionLabel,
  EnergyActionOutline,
  energyActionChipClass,
  energyActionGroupClass,
} from '../../EnergyActionChip';

type ActionChipProps = {
  icon: string;
  title: string;
  color: string;
  outline: string;
  onPress: () => void;
  /** Takes the place of the press that it began as. */
  onHold: () => void;
};

const LONG_PRESS_MS = 600;

export function ActionChip({ icon, title, color, outline, onPress, onHold }: ActionChipProps) {
  const timer = useRef(0);
  const wasHeld = useRef(false);
  const release = () => {
    clearTimeout(timer.current);
    timer.current = 0;
  };
  useEffect(() => () => clearTimeout(timer.current), []);

  return (
    <button
      type="button"
      title={title}
      onPointerDown={({ button }: PointerEvent) => {
        if (button !== 0) return;
        release();
        wasHeld.current = false;
        timer.current = window.setTimeout(() => {
          wasHeld.current = true;
          onHold();
        }, LONG_PRESS_MS);
      }}
      onPointerUp={release}
      onPointerCancel={release}
      onPointerLeave={release}
      // The menu that a resting finger opens would take the finger away.
      onContextMenu={(event) => timer.current && event.preventDefault()}
      onClick={({ detail }: MouseEvent) => {
        // The keyboard's clicks follow no pointer.
        if (!wasHeld.current || detail === 0) onPress();
        wasHeld.current = false;
      }}
      className={`press touch-manipulation select-none coarse:min-h-11 [-webkit-touch-callout:none] ${energyActionChipClass} ${energyActionGroupClass} ${color}`}
    >
      <EnergyActionOutline color={outline} />
      <EnergyActionLabel icon={icon} title={title} />
    </button>
  );
}
