import { useEffect, useState } from 'react';
import { getDesktopBridge } from '../../bridge/pageHost';
import { useTheme } from '../../hooks/useTheme';

/**
 * Follows the theme of the main window. Reading it from storage would take longer than all else, since
 * the browser first loads the whole storage.
 */
export function useQuickAddTheme() {
  const [mode, setMode] = useState<string>(readFirstTheme);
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
    window.addEventListener('storage', hear);
    window.addEventListener('local-storage', hear);
    return () => {
      window.removeEventListener('storage', hear);
      window.removeEventListener('local-storage', hear);
    };
  }, []);
}

/** The theme that the shell has told the page. The build has no page yet. */
const readFirstTheme = () =>
  globalThis.document?.documentElement.classList.contains('dark') ? 'dark' : 'light';
