/*
 * Starts the widget page after two checks: the main page's address stops it, and a context that is
 * not packaged is sent to the site's root.
 */
import { createRoot } from 'react-dom/client';
import '../ui/styles.css';
import { isPackagedContext, siteRootUrl } from '../bridge/pageHost';
import { WidgetApp } from '../dashboard/widget/WidgetApp';
import { ErrorBoundary } from './ErrorBoundary';
import { PageTree } from './PageTree';

console.log('[PROBE-JS] WIDGET_JSX_ENTRY_BOOT');

const place = document.getElementById('root');
if (place) start(place);

function start(place: HTMLElement) {
  // Matches / and /index.html in any folder, but not /widget.html.
  if (/^\/$|\/index\.html$/i.test(location.pathname)) {
    console.warn('[entry-guard] Widget bailout: Entry detected in Main App context');
    return;
  }
  if (!isPackagedContext()) {
    location.replace(siteRootUrl());
    return;
  }
  createRoot(place).render(
    <ErrorBoundary>
      <PageTree>
        <WidgetApp />
      </PageTree>
    </ErrorBoundary>,
  );
}
