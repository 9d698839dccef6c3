import { vi } from 'vitest';
import { render } from 'vitest-browser-react';
import type { EdgeDockActionPayload, EdgeDockState, EdgeSurface } from '../bridge/edgeDock';
import { createFakeShell } from '../bridge/fakeShell';
import { DOCK_AT_REST } from '../hooks/useEdgeDockState';
import { EdgeSurfaceRoot } from './EdgeSurfaceRoot';

/** Opens one of the dock's pages in a test, with a fake desktop application that the test controls. */
export async function openSurface(surface: EdgeSurface, start: Partial<EdgeDockState>) {
  let state = { ...DOCK_AT_REST, ...start };
  const shell = createFakeShell({
    'edge-dock:action': ({ action }) =>
      action === 'pointer' ? null : { success: true as const, ...state },
    'widget:open-main': () => ({ success: true }),
  });
  vi.stubGlobal('desktopBridge', shell.bridge);
  document.documentElement.classList.add('edge-surface');
  await render(<EdgeSurfaceRoot surface={surface} />);

  return {
    ...shell,
    show(change: Partial<EdgeDockState>) {
      state = { ...state, ...change };
      shell.push('edge-dock:state', state);
    },
    /** The requests of the page, without those that only report the pointer. */
    getActions: () =>
      shell.calls
        .map(([channel, payload]) =>
          channel === 'edge-dock:action' ? (payload as EdgeDockActionPayload) : channel,
        )
        .filter((call) => typeof call === 'string' || !PASSING.test(call.action)),
    forgetActions: () => void shell.calls.splice(0),
  };
}

const PASSING = /^(?:enter|leave|hover|hover-leave|pointer)$/;
