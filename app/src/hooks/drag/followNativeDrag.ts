type NativeDrag = {
  passOver: (element: Element) => void;
  drop: (element: Element) => void;
  /** Called after every drag, even a cancelled one. */
  onEnd: () => void;
};

/** Follows the browser's own drag of an element over the whole page. Returns a function that stops it. */
export function followNativeDrag(source: Element, { passOver, drop, onEnd }: NativeDrag) {
  const life = new AbortController();
  const { signal } = life;
  const listen = (type: 'dragover' | 'drop', react: (element: Element) => void) => {
    const hear = (event: Event) => {
      // Without this there would be no `drop` event, and a drop would look like a cancelled drag.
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
  // If the dragged row was removed, some browsers fire no `dragend`. Then a free pointer shows the end.
  window.addEventListener('pointermove', (event) => event.buttons || end(), { signal });
  return end;
}
