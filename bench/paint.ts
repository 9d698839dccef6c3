import type { Page } from 'playwright';

/** The same in all processes, whatever has become of their clocks. */
export const getTime = () => performance.timeOrigin + performance.now();

/** Milliseconds from a key or a click to the end of the frame that shows what it did. */
export async function pressToPaint(page: Page, press: () => Promise<void>): Promise<number> {
  // The promise stays in the page, wrapped, so that the listeners are there before the press.
  const measurement = await page.evaluateHandle(() => {
    const painted = new Promise<number>((resolve) => {
      const started = new AbortController();
      const listen = { capture: true, signal: started.signal };
      const onPress = ({ timeStamp }: Event) => {
        started.abort();
        requestAnimationFrame(() => {
          // A message is delivered after the frame that was just prepared is painted.
          const { port1, port2 } = new MessageChannel();
          port1.onmessage = () => resolve(performance.now() - timeStamp);
          port2.postMessage(null);
        });
      };
      addEventListener('keydown', onPress, listen);
      addEventListener('click', onPress, listen);
    });
    return { painted };
  });
  await press();
  return measurement.evaluate(({ painted }) => painted);
}

/** Runs in a page: reads, parses, writes and stores the lists once and paints an empty frame. */
export function storeAndPaint(lists: string[]): Promise<number> {
  const start = performance.now();
  for (const list of lists) {
    const records = JSON.parse(localStorage.getItem(list) ?? '[]');
    // A changed text, since storing an equal one costs nothing.
    records.push({ id: start });
    localStorage.setItem(list, JSON.stringify(records));
  }
  return new Promise((resolve) => {
    requestAnimationFrame(() => {
      const { port1, port2 } = new MessageChannel();
      port1.onmessage = () => resolve(performance.now() - start);
      port2.postMessage(null);
    });
  });
}
