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
  /** Called for a long press, after which `onPress` is not called. */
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
      // The context menu of a long press on a touch screen would interrupt that press.
      onContextMenu={(event) => timer.current && event.preventDefault()}
      onClick={({ detail }: MouseEvent) => {
        // A click by keyboard has the detail 0, and no press of the pointer came before it.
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
