import { type ReactNode, StrictMode } from 'react';
import { flushSync } from 'react-dom';
import { createRoot, hydrateRoot } from 'react-dom/client';
import { installImeGuard } from '../utils/installImeGuard';

/**
 * Starts the page of a small window of the desktop application. Such a window is created anew each
 * time and must open fast, so it loads no dictionaries and nothing of the dashboard.
 */
export function openWindow(page: ReactNode) {
  // Must come first, as it has to handle keys before any component does.
  installImeGuard();
  const place = document.getElementById('root');
  if (!place) return;
  const tree = <StrictMode>{page}</StrictMode>;
  // Drawn at once, or the window would show an empty frame first, and draw the page only after it.
  flushSync(() => {
    if (place.firstChild) hydrateRoot(place, tree);
    else createRoot(place).render(tree);
  });
}
