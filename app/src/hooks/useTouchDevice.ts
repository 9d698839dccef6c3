import { useEffect, useState } from 'react';

export function useTouchDevice(): boolean {
  const [touch, setTouch] = useState(hasTouchInput);
  useEffect(() => setTouch(hasTouchInput()), []);
  return touch;
}

/** Works without a page too, for example in a worker. */
export function hasTouchInput(): boolean {
  return (
    typeof window !== 'undefined' &&
    ('ontouchstart' in window ||
      navigator.maxTouchPoints > 0 ||
      matchMedia('(pointer: coarse)').matches)
  );
}
