import { type RefObject, useEffectEvent, useLayoutEffect, useState } from 'react';

type Size = { width: number; height: number };

/** What an element's size means for what it shows; `basis` is what else the answer rests on. */
export function useMeasured<Value>(
  ref: RefObject<HTMLElement | null>,
  initial: Value,
  basis: string,
  read: (size: Size) => Value,
): Value {
  const [value, setValue] = useState(initial);
  const measure = useEffectEvent(({ offsetWidth: width, offsetHeight: height }: HTMLElement) => {
    if (width) setValue(read({ width, height }));
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new basis gives another answer.
  useLayoutEffect(() => {
    const element = ref.current;
    if (!element) return;
    measure(element);
    const observer = new ResizeObserver(() => measure(element));
    observer.observe(element);
    return () => observer.disconnect();
  }, [ref, basis]);

  return value;
}
