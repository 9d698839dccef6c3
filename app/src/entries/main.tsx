import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import '../ui/styles.css';
import { App } from '../App';
import { installInputModalityTracking } from '../hooks/installInputModalityTracking';
import '../services/i18n';
import { installImeGuard } from '../utils/installImeGuard';
import { hideLaunchScreen } from './launchScreen';

const LONGEST_LAUNCH_MS = 500;

installImeGuard();
installInputModalityTracking();

const root = document.getElementById('root');
if (root) {
  setTimeout(hideLaunchScreen, LONGEST_LAUNCH_MS);
  createRoot(root).render(
    <StrictMode>
      <App />
    </StrictMode>,
  );
  // The second frame is the first that shows the painted page.
  requestAnimationFrame(() => requestAnimationFrame(hideLaunchScreen));
}
