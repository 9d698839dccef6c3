import type { Page } from 'playwright';

export const FRAME_MS = 1000 / 60;

/**
 * For clicks, as a hand holds the button for a moment. Otherwise, the page would still be busy with the
 * press when the release comes.
 */
export const BY_HAND = { delay: 50 };

/** A time that can be compared between processes, even if their clocks differ. */
export const getTime = () => performance.timeOrigin + performance.now();

/** The milliseconds from a key or click to the end of the frame that shows its effect. */
export async function pressToPaint(page: Page, press: () => Promise<void>): Promise<number> {
  // The promise must stay in the page: awaiting it here would come before the press.
  const measurement = await page.evaluateHandle(() => {
    const painted = new Promise<number>((resolve) => {
      const started = new AbortController();
      const listen = { capture: true, signal: started.signal };
      const onPress = ({ timeStamp }: Event) => {
        started.abort();
        requestAnimationFrame(() => {
          const end = () => resolve(performance.now() - timeStamp);
          // Comes right after the prepared frame was painted, and before what the page does later.
          void scheduler.postTask(end, { priority: 'user-blocking' });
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

/** Runs in a page: reads, changes and stores the lists once, and paints an empty frame. */
export function storeAndPaint(lists: string[]): Promise<number> {
  const start = performance.now();
  for (const list of lists) {
    const records = JSON.parse(localStorage.getItem(list) ?? '[]');
    // Storing an unchanged text would cost nothing.
    records.push({ id: start });
    localStorage.setItem(list, JSON.stringify(records));
  }
  return new Promise((resolve) => {
    requestAnimationFrame(() => {
      const end = () => resolve(performance.now() - start);
      void scheduler.postTask(end, { priority: 'user-blocking' });
    });
  });
}
