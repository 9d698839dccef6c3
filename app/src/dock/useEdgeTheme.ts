import { useStickyState } from '../hooks/useStickyState';
import { useTheme } from '../hooks/useTheme';

/** The user's theme at a side. What hangs from the top is as black as the camera there. */
export function useEdgeTheme(isIsland = false): 'light' | 'dark' {
  const [mode] = useStickyState('light', 'nefo-darkmode-v3');
  return useTheme(isIsland ? 'dark' : mode);
}
