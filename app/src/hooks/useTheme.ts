import { useLayoutEffect, useSyncExternalStore } from 'react';

/** Shows the page in the preferred theme: `auto` follows the system, and whatever is unknown is light. */
export function useTheme(mode: unknown): 'light' | 'dark' {
  const isDark = useSyncExternalStore(
    listenToSystem,
    () => mode === 'dark' || (mode === 'auto' && matchMedia(DARK_SYSTEM).matches),
  );
  useLayoutEffect(() => {
    document.documentElement.classList.toggle('dark', isDark);
  }, [isDark]);
  return isDark ? 'dark' : 'light';
}

const DARK_SYSTEM = '(prefers-color-scheme: dark)';

function listenToSystem(onChange: () => void): () => void {
  const system = matchMedia(DARK_SYSTEM);
  system.addEventListener('change', onChange);
  return () => system.removeEventListener('change', onChange);
}
