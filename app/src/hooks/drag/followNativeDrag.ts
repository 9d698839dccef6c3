type NativeDrag = {
  passOver: (element: Element) => void;
  drop: (element: Element) => void;
  /** Follows every drag, also one that was broken off. */
  onEnd: () => void;
};

/** Follows the browser's own drag of an element over the whole page. Answers how to stop. */
export function followNativeDrag(source: Element, { passOver, drop, onEnd }: NativeDrag) {
  const life = new AbortController();
  const { signal } = life;
  const listen = (type: 'dragover' | 'drop', react: (element: Element) => void) => {
    const hear = (event: Event) => {
      // Only a drop tells letting go from breaking off, so every place takes one.
      event.preventDefault();
      react(event.target as Element);
    };
    window.addEventListener(type, hear, { signal, capture: true });
  };
  const end = () => {
    life.abort();
    onEnd();
  };

  listen('dragover', passOver);
  listen('drop', (element) => {
    drop(element);
    end();
  });
  source.addEventListener('dragend', end, { signal });
  // Not every browser tells a row that is gone from the page of the end.
  window.addEventListener('pointermove', (event) => event.buttons || end(), { signal });
  return end;
}
