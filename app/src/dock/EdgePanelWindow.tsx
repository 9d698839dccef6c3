import type { CSSProperties, ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import type { EdgeDockState } from '../bridge/edgeDock';
import { sendEdgeDockAction } from '../bridge/sendEdgeDockAction';
import type { Task } from '../records/task/task';
import { EdgePanelContent } from './EdgePanelContent';
import { edgeModuleLabelKey } from './edgeModules';
import { IslandCompactStatus } from './IslandCompactStatus';
import { IslandShape } from './IslandShape';
import type { DockControls } from './useDockControls';
import { useWriting } from './useWriting';

type EdgePanelWindowProps = {
  dock: EdgeDockState;
  theme: 'light' | 'dark';
  controls: DockControls;
  focusedTask: Task | null;
  /** The rail of the island, which is in the same window. At a side, the rail has a window of its own. */
  rail: ReactNode;
};

/** The panel with the open module. At the top of the screen, this is the whole island. */
export function EdgePanelWindow({
  dock,
  theme,
  controls,
  focusedTask,
  rail,
}: EdgePanelWindowProps) {
  const { t } = useTranslation();
  const writing = useWriting();
  const { active, side, panelPhase } = dock;
  const isIsland = side === 'top';
  const pointer = { '--edge-pointer-y': `${dock.pointerY || 160}px` };

  return (
    <IslandShape
      attached={isIsland}
      data-locating={dock.locating}
      data-dragging={dock.dragging}
      data-expanded={dock.railMode === 'expanded'}
      className={isIsland ? 'island-window dark' : 'edge-content-window'}
      style={isIsland ? getIslandSizes(dock) : undefined}
    >
      {isIsland && (
        <>
          <div className="island-status-bar">
            <IslandCompactStatus dock={dock} controls={controls} focusedTask={focusedTask} />
          </div>
          <div className="island-navigation">{rail}</div>
        </>
      )}
      <main
        {...writing}
        inert={isIsland && !active}
        aria-label={t(edgeModuleLabelKey(active))}
        className={`edge-panel edge-panel-${side} edge-panel-phase-${panelPhase} widget-shell`}
        style={pointer as CSSProperties}
        // Menus lie elsewhere on the page, but React passes their events on to this element.
        onPointerEnter={({ target, currentTarget }) => {
          if (currentTarget.contains(target as Node)) void sendEdgeDockAction({ action: 'enter' });
        }}
        onPointerLeave={({ target, currentTarget }) => {
          if (currentTarget.contains(target as Node)) void sendEdgeDockAction({ action: 'leave' });
        }}
        onPointerDown={() => void sendEdgeDockAction({ action: 'use' })}
      >
        {!isIsland && <EdgePanelConnector />}
        <EdgePanelContent
          active={active}
          isIsland={isIsland}
          theme={theme}
          playSound={controls.playSound}
        />
      </main>
    </IslandShape>
  );
}

/** A pointed shape that links the panel to its module's button. Drawn for a rail at the right. */
function EdgePanelConnector() {
  return (
    <svg className="edge-panel-connector" viewBox="0 0 16 48" aria-hidden="true">
      <path d="M0 0 C0 12 4 24 16 24 C4 24 0 36 0 48 Z" />
    </svg>
  );
}

function getIslandSizes(dock: EdgeDockState) {
  const { islandSurfaceWidth: width, islandSurfaceHeight: height } = dock;
  const toPixels = (size?: number) => (size === undefined ? '100%' : `${size}px`);
  return {
    '--island-inset': toPixels(dock.islandInset),
    '--island-notch-width': toPixels(dock.islandNotchWidth),
    '--island-rest-width': toPixels(dock.islandWidth),
    '--island-task-top': toPixels(dock.islandTaskTop),
    '--island-status-height': toPixels(dock.islandStatusHeight),
    '--island-toolbar-height': toPixels(dock.toolbarHeight),
    '--island-viewport-offset-y': toPixels(dock.islandViewportOffsetY),
    '--island-surface-width': toPixels(width),
    '--island-surface-height': toPixels(height),
  } as CSSProperties;
}
