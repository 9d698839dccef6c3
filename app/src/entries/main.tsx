import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import '../ui/styles.css';
import { App } from '../App';
import { installInputModalityTracking } from '../hooks/installInputModalityTracking';
import { analytics } from '../services/analytics';
import '../services/i18n';
import { installGestureZoomGuard } from '../services/installGestureZoomGuard';
import { GlobalTooltip } from '../ui/GlobalTooltip';
import { installImeGuard } from '../utils/installImeGuard';
import { hideLaunchScreen } from './launchScreen';

const LONGEST_LAUNCH_MS = 500;

installImeGuard();
installInputModalityTracking();
installGestureZoomGuard();
analytics.scheduleInit();

const root = document.getElementById('root');
if (root) {
  setTimeout(hideLaunchScreen, LONGEST_LAUNCH_MS);
  createRoot(root).render(
    <StrictMode>
      <GlobalTooltip />
      <App />
    </StrictMode>,
  );
  // The second frame is the first that shows the painted page.
  requestAnimationFrame(() => requestAnimationFrame(hideLaunchScreen));
}
