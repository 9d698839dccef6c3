import { useStickyState } from '../hooks/useStickyState';
import { useTheme } from '../hooks/useTheme';

/** The user's theme at a side of the screen. The island at the top is always dark, like the camera. */
export function useEdgeTheme(isIsland = false): 'light' | 'dark' {
  const [mode] = useStickyState('light', 'nefo-darkmode-v3');
  return useTheme(isIsland ? 'dark' : mode);
}
