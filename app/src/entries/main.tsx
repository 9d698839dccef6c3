import { createRoot, type Root } from 'react-dom/client';
import '../ui/firstStyles.css';
import { App } from '../App';
import { analytics } from '../services/analytics';
import { installGestureZoomGuard } from '../services/installGestureZoomGuard';
import { ErrorBoundary } from './ErrorBoundary';
import { hideLaunchScreen } from './hideLaunchScreen';
import { PageTree } from './PageTree';

declare global {
  interface Window {
    /** The page's React root, which is used again if the script runs a second time. */
    tavrinRoot?: Root;
  }
}

const LONGEST_LAUNCH_MS = 500;

console.log('[PROBE-JS] MAIN_JSX_ENTRY_BOOT');
installGestureZoomGuard();
analytics.scheduleInit();

const place = document.getElementById('root');
if (place) start(place);

function start(place: HTMLElement) {
  if (/widget\.html|focus-clock\.html/i.test(location.pathname)) {
    console.warn(
      '[entry-guard] Main app bailout: Correct entry but wrong render target (Widget HTML)',
    );
    return;
  }
  setTimeout(hideLaunchScreen, LONGEST_LAUNCH_MS);
  if (window.tavrinRoot) {
    hideLaunchScreen();
    return;
  }
  window.tavrinRoot = createRoot(place);
  window.tavrinRoot.render(
    <ErrorBoundary>
      <PageTree>
        <App />
      </PageTree>
    </ErrorBoundary>,
  );
  // The first frame with the rendered page is shown when the second one begins.
  requestAnimationFrame(() => requestAnimationFrame(hideLaunchScreen));
}
