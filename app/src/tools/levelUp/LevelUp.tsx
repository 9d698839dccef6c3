/*
 * Shows a burst of confetti and a card for `reached`. Each state holds the object that is done
 * with, so a new object brings both back without a reset.
 */
import { useEffect, useState } from 'react';
import { Confetti } from './Confetti';
import { LevelUpModal } from './LevelUpModal';

const BURST_MS = 3000;

export type NewLevel = { level: number };

/** Celebrates each new `reached` object, even if its level was reached before. */
export default function LevelUp({ reached }: { reached: NewLevel }) {
  const [closed, close] = useState<NewLevel>();
  const [faded, fade] = useState<NewLevel>();
  useEffect(() => {
    // A new object within these 3 seconds drops the old timer.
    const timer = setTimeout(fade, BURST_MS, reached);
    return () => clearTimeout(timer);
  }, [reached]);
  return (
    <>
      <Confetti active={faded !== reached} />
      {closed !== reached && <LevelUpModal {...reached} onClose={() => close(reached)} />}
    </>
  );
}
