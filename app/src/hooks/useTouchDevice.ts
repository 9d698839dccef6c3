import { useEffect, useState } from 'react';

export function useTouchDevice(): boolean {
  const [touch, setTouch] = useState(hasTouchInput);
  useEffect(() => setTouch(hasTouchInput()), []);
  return touch;
}

function hasTouchInput(): boolean {
  return (
    'ontouchstart' in window ||
    navigator.maxTouchPoints > 0 ||
    matchMedia('(pointer: coarse)').matches
  );
}
