import { useEffect, useEffectEvent, useState } from 'react';
import { afterFirstScreen } from './afterFirstScreen';
import { withTextsAndStyles } from './i18n';
import { importWhenOnline } from './importWhenOnline';

const FIRST_PAUSE_MS = 2000;

/**
 * Loads a part of the page after the first screen, or as soon as it is wanted. Should that fail, it is tried
 * again after growing pauses and when the network comes back. The screen works without the part meanwhile.
 */
export function useIdleImport<Part extends object>(
  importer: () => Promise<Part>,
  isWanted = false,
) {
  const [part, setPart] = useState<Part>();
  const load = useEffectEvent(async (signal: AbortSignal) => {
    if (!isWanted) await afterFirstScreen();
    for (let pause = FIRST_PAUSE_MS; !signal.aborted; pause *= 2) {
      try {
        const loaded = await importWhenOnline(() => withTextsAndStyles(importer()));
        return setPart(loaded);
      } catch (error) {
        console.warn('Failed to load a part:', error);
        await waitForNetwork(pause, signal);
      }
    }
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: the part loads at once when it becomes wanted.
  useEffect(() => {
    const closing = new AbortController();
    void load(closing.signal);
    return () => closing.abort();
  }, [isWanted]);
  return part;
}

/** Waits for the pause, or until the browser is online again or the screen closes. */
function waitForNetwork(pause: number, signal: AbortSignal): Promise<void> {
  return new Promise((resolve) => {
    const timer = setTimeout(end, pause);
    window.addEventListener('online', end);
    signal.addEventListener('abort', end);
    function end() {
      clearTimeout(timer);
      window.removeEventListener('online', end);
      resolve();
    }
  });
}
