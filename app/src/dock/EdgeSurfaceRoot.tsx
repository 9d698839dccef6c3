import type { EdgeSurface } from '../bridge/edgeDock';
import { EdgeApp } from './EdgeApp';
import { EdgeDropReceiver } from './EdgeDropReceiver';
import './dock.css';

type EdgeSurfaceRootProps = { surface?: EdgeSurface };

/** The content of one of the dock's windows. The page's address says which window it is. */
export function EdgeSurfaceRoot({ surface = readSurface() }: EdgeSurfaceRootProps) {
  if (surface === 'receiver') return <EdgeDropReceiver />;
  if (surface === 'release') return <EdgeDropReceiver release />;
  return <EdgeApp surface={surface} />;
}

function readSurface(): EdgeSurface {
  const surface = new URLSearchParams(location.search).get('surface');
  return SURFACES.find((known) => known === surface) ?? 'rail';
}

const SURFACES = ['rail', 'panel', 'receiver', 'release'] as const;
