export type Theme = 'dark' | 'light';

/** The pages' own setting may leave the choice to the system. */
export function resolveDesktopTheme(mode: unknown, isSystemDark: boolean): Theme {
  if (mode === 'dark' || mode === 'light') return mode;
  return isSystemDark ? 'dark' : 'light';
}

/** What shows before the page has drawn anything. */
export const getWidgetWindowBackgroundColor = (theme: string): string =>
  theme === 'dark' ? '#0f172a' : '#f4f5f7';
