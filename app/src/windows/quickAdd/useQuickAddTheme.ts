import { useEffect, useState } from 'react';
import { getDesktopBridge } from '../../bridge/pageHost';
import { useTheme } from '../../hooks/useTheme';

/** Follows the choice that the user makes in the main window. */
export function useQuickAddTheme() {
  // Until the shell has answered, the page stays as it was painted first.
  const [mode, setMode] = useState(() =>
    document.documentElement.classList.contains('dark') ? 'dark' : 'light',
  );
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
