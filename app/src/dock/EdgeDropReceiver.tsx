/*
 * Draws one of three things from the dock state: the fading logo, a handle at a side of the
 * screen, or an island shape at the top. The release flag is decided first, and then receiverSide,
 * which can differ from the dock's current side. For both receivers, the phase is written to the
 * element, and the outline is added only when it is 'near'.
 */
import type { CSSProperties } from 'react';
import { useEdgeDockState } from '../hooks/useEdgeDockState';
import { EdgeDragStage } from './EdgeDragStage';
import { IslandShape } from './IslandShape';
import { LocationOutline } from './LocationOutline';
import { sideHandleOutlinePath, topReceiverOutlinePath } from './outlinePaths';
import { useEdgeTheme } from './useEdgeTheme';

type EdgeDropReceiverProps = {
  /** Shows only the logo that fades out after a drop. */
  release?: boolean;
};

/** While the dock is dragged, shows where it would be placed at the edge of the screen. */
export function EdgeDropReceiver({ release = false }: EdgeDropReceiverProps) {
  const dock = useEdgeDockState();
  useEdgeTheme();
  const isIsland = dock.side === 'top';
  // Stands after the hooks, as React needs them called in the same order on each render.
  if (release) {
    return <EdgeDragStage settlement={dock.dragSettlement} surface="release" dark={isIsland} />;
  }

  const { receiverPhase, receiverSide, islandNotchWidth, islandWidth, islandInset } = dock;
  const isNear = receiverPhase === 'near';
  if (receiverSide !== 'top') {
    return (
      <div
        aria-hidden="true"
        data-phase={receiverPhase}
        className={`edge-drop-receiver edge-handle edge-${receiverSide} ${isNear ? 'edge-handle-near' : ''}`}
      >
        {isNear && (
          <LocationOutline
            className="edge-handle-location-outline"
            pathBuilder={sideHandleOutlinePath}
          />
        )}
      </div>
    );
  }

  // A width or inset of 0 also falls back: without a notch the island's width is used, and without
  // an inset 28 pixels.
  const size = {
    '--receiver-width': `${islandNotchWidth || islandWidth}px`,
    '--receiver-height': `${islandInset || 28}px`,
  };
  return (
    <IslandShape
      aria-hidden="true"
      data-phase={receiverPhase}
      className="edge-drop-receiver"
      style={size as CSSProperties}
    >
      {isNear && (
        <LocationOutline className="island-location-outline" pathBuilder={topReceiverOutlinePath} />
      )}
    </IslandShape>
  );
}
