import { type ReactNode, StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import '../ui/styles.css';
import { installImeGuard } from '../utils/installImeGuard';

/**
 * Starts the page of a small window that belongs to the desktop application alone. It is made anew
 * each time, so it brings no dictionaries and none of the dashboard.
 */
export function openWindow(page: ReactNode) {
  // Before any screen listens to keys.
  installImeGuard();
  const place = document.getElementById('root');
  if (place) createRoot(place).render(<StrictMode>{page}</StrictMode>);
}
