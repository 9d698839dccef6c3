export type Theme = 'dark' | 'light';

/** The theme of the system, unless the pages' own setting names one. */
export function resolveDesktopTheme(mode: unknown, isSystemDark: boolean): Theme {
  if (mode === 'dark' || mode === 'light') return mode;
  return isSystemDark ? 'dark' : 'light';
}

/** The colour of a widget's window before its page has drawn anything. */
export const getWidgetWindowBackgroundColor = (theme: string): string =>
  theme === 'dark' ? '#0f172a' : '#f4f5f7';
