import { useLayoutEffect, useSyncExternalStore } from 'react';

/** What is shown for a theme preference: `auto` follows the system, and whatever is unknown is light. */
export function resolveThemeMode(mode: unknown): 'light' | 'dark' {
  const isDark = mode === 'dark' || (mode === 'auto' && matchMedia(DARK_SYSTEM).matches);
  return isDark ? 'dark' : 'light';
}

/** Shows the page in the preferred theme, and changes it when the preference or the system does. */
export function useTheme(mode: unknown): 'light' | 'dark' {
  const theme = useSyncExternalStore(listenToSystem, () => resolveThemeMode(mode));
  useLayoutEffect(() => {
    document.documentElement.classList.toggle('dark', theme === 'dark');
  }, [theme]);
  return theme;
}

const DARK_SYSTEM = '(prefers-color-scheme: dark)';

function listenToSystem(onChange: () => void): () => void {
  const system = matchMedia(DARK_SYSTEM);
  system.addEventListener('change', onChange);
  return () => system.removeEventListener('change', onChange);
}
