import { useEffect, useState } from 'react';

/** Follows the value once it has rested for a while. */
export function useDebouncedValue<Value>(value: Value, delay = 120): Value {
  const [held, setHeld] = useState(value);
  useEffect(() => {
    const timer = setTimeout(() => setHeld(value), delay);
    return () => clearTimeout(timer);
  }, [value, delay]);
  return held;
}
