import { useEffect, useState } from 'react';

/** Returns the value, which changes only after it has stayed the same for `delay` milliseconds. */
export function useDebouncedValue<Value>(value: Value, delay = 120): Value {
  const [held, setHeld] = useState(value);
  useEffect(() => {
    const timer = setTimeout(() => setHeld(value), delay);
    return () => clearTimeout(timer);
  }, [value, delay]);
  return held;
}
