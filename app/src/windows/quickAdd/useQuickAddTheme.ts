import { useEffect, useState } from 'react';
import { getDesktopBridge } from '../../bridge/pageHost';
import { useTheme } from '../../hooks/useTheme';

/** If the main window is busy, the page shows itself after this time without knowing the theme. */
const LONGEST_WAIT_MS = 100;

/** The theme at the start, which the shell mostly knows. */
const TOLD = new URLSearchParams(window.location.search).get('theme') ?? undefined;

/**
 * Follows the theme of the main window, and returns whether it is known. Reading it from storage
 * would take longer than all else, since the browser first loads the whole storage.
 */
export function useQuickAddTheme(): boolean {
  const [mode, setMode] = useState(TOLD);
  useTheme(mode);

  useEffect(() => {
    const ask = async () => {
      const answer = await getDesktopBridge()?.quickAddGetTheme?.();
      if (answer?.success) setMode(answer.mode);
    };
    const hear = (event: Event) => {
      if ((event as StorageEvent).key === 'nefo-darkmode-v3') void ask();
    };
    if (!TOLD) void ask();
    const timer = setTimeout(() => setMode((known) => known ?? 'light'), LONGEST_WAIT_MS);
    window.addEventListener('storage', hear);
    window.addEventListener('local-storage', hear);
    return () => {
      clearTimeout(timer);
      window.removeEventListener('storage', hear);
      window.removeEventListener('local-storage', hear);
    };
  }, []);

  return mode !== undefined;
}
