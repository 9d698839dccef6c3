import { createRoot } from 'react-dom/client';
import '../ui/styles.css';
import { getDesktopBridge } from '../bridge/pageHost';
import { EdgeSurfaceRoot } from '../dock/EdgeSurfaceRoot';
import { PageTree } from './PageTree';

const place = document.getElementById('root');

// Without the desktop application there is no edge to stand at.
if (place && getDesktopBridge()) {
  document.documentElement.classList.add('edge-surface');
  createRoot(place).render(
    <PageTree hasSystemTooltips>
      <EdgeSurfaceRoot />
    </PageTree>,
  );
}
