import { useEffect, useState } from 'react';
import { getDesktopBridge } from '../../bridge/pageHost';
import { useTheme } from '../../hooks/useTheme';

/** The main window may be busy, and nobody waits for a colour. */
const LONGEST_WAIT_MS = 100;

/**
 * Follows the choice that the user makes in the main window, and answers whether it is known. The
 * page's own look into storage would take longer than all else: the browser first reads all of it.
 */
export function useQuickAddTheme(): boolean {
  const [mode, setMode] = useState<string>();
  useTheme(mode);

  useEffect(() => {
    const ask = async () => {
      const answer = await getDesktopBridge()?.quickAddGetTheme?.();
      if (answer?.success) setMode(answer.mode);
    };
    const hear = (event: Event) => {
      if ((event as StorageEvent).key === 'nefo-darkmode-v3') void ask();
    };
    void ask();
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
