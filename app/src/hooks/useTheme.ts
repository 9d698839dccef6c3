import { useLayoutEffect, useSyncExternalStore } from 'react';

/** Shows the page in the preferred theme. `auto` follows the system, and unknown values mean light. */
export function useTheme(mode: unknown): 'light' | 'dark' {
  const isDark = useIsDark(mode);
  useLayoutEffect(() => {
    document.documentElement.classList.toggle('dark', isDark);
  }, [isDark]);
  return isDark ? 'dark' : 'light';
}

/** Whether the theme is dark, for code that can't look at the page, such as a frame of another site. */
export function useIsDark(mode: unknown): boolean {
  const isDark = () => resolveThemeMode(mode) === 'dark';
  return useSyncExternalStore(listenToSystem, isDark, isDark);
}

/** The theme that a preference means at this moment. */
export function resolveThemeMode(mode: unknown): 'light' | 'dark' {
  const isDark = mode === 'dark' || (mode === 'auto' && matchMedia(DARK_SYSTEM).matches);
  return isDark ? 'dark' : 'light';
}

const DARK_SYSTEM = '(prefers-color-scheme: dark)';

function listenToSystem(onChange: () => void): () => void {
  const system = matchMedia(DARK_SYSTEM);
  system.addEventListener('change', onChange);
  return () => system.removeEventListener('change', onChange);
}
