import { useEffect, useLayoutEffect } from 'react';
import { getDesktopBridge } from '../../bridge/pageHost';
import { useTheme } from '../../hooks/useTheme';

/** Follows the theme, and reports it, as the desktop application paints the window behind the page. */
export function useWidgetTheme(id: string | null, mode: string) {
  const theme = useTheme(mode);

  useLayoutEffect(() => {
    const elements = [document.documentElement, document.body];
    for (const { classList, style } of elements) {
      classList.toggle('dark', theme === 'dark');
      style.colorScheme = theme;
    }
    return () => {
      for (const { style } of elements) style.colorScheme = '';
    };
  }, [theme]);

  useEffect(() => {
    if (id) getDesktopBridge()?.widgetSetTheme?.({ id, theme });
  }, [id, theme]);
}
