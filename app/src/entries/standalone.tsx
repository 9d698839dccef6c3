/*
 * Shows a single module as a page of its own, chosen by the path of the address. An embedded
 * module takes its theme from the query and reports to its host, while others detect the language
 * themselves.
 */
import { createRoot } from 'react-dom/client';
import '../ui/styles.css';
import { siteRootUrl } from '../bridge/pageHost';
import { readModulePath } from '../dashboard/standalone/modulePath';
import { StandaloneApp } from '../dashboard/standalone/StandaloneApp';
import { startTellingHost } from '../dashboard/standalone/tellHost';
import { analytics } from '../services/analytics';
import { autoDetectLanguage } from '../services/autoDetectLanguage';
import { installGestureZoomGuard } from '../services/installGestureZoomGuard';
import { ErrorBoundary } from './ErrorBoundary';
import { PageTree } from './PageTree';

const place = document.getElementById('root');
const address = readModulePath(location.pathname);

if (place && address) {
  const { embedded } = address;
  installGestureZoomGuard();
  analytics.scheduleInit();
  // A page of another site that embeds a module sets its language and theme itself, and nobody signs in
  // there.
  if (embedded) window.__TAVRIN_EMBED_PREVIEW__ = true;
  else autoDetectLanguage();
  // With ?theme=dark an embedded page gets dark. A missing or empty value becomes undefined, as it
  // does on pages that are not embedded.
  const theme = (embedded && new URLSearchParams(location.search).get('theme')) || undefined;
  createRoot(place).render(
    <ErrorBoundary>
      <PageTree>
        <StandaloneApp
          {...address}
          themeOverride={theme}
          onReady={embedded ? startTellingHost : undefined}
        />
      </PageTree>
    </ErrorBoundary>,
  );
} else {
  // Replaces the history entry, so the Back button does not lead into this redirect again.
  location.replace(siteRootUrl());
}
