/*
 * Renders the dock into the page's root element if a desktop bridge exists, and otherwise leaves
 * the page empty.
 */
import { createRoot } from 'react-dom/client';
import '../ui/styles.css';
import { getDesktopBridge } from '../bridge/pageHost';
import { EdgeSurfaceRoot } from '../dock/EdgeSurfaceRoot';
import { PageTree } from './PageTree';

const place = document.getElementById('root');

// The dock exists only in the desktop application.
if (place && getDesktopBridge()) {
  // Set before rendering, so the first frame already has the matching styles.
  document.documentElement.classList.add('edge-surface');
  createRoot(place).render(
    <PageTree hasSystemTooltips>
      <EdgeSurfaceRoot />
    </PageTree>,
  );
}
