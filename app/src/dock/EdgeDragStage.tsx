import { type ReactNode, useEffect } from 'react';
import type { EdgeDockSettlement, EdgeDockState, EdgeSurface } from '../bridge/edgeDock';
import { sendEdgeDockAction } from '../bridge/sendEdgeDockAction';
import { EdgeBrandIcon } from './EdgeBrandIcon';

type EdgeDragStageProps = {
  settlement: EdgeDockSettlement | null;
  surface: Exclude<EdgeSurface, 'receiver'>;
  /** The position of the pointer in the dragged window. */
  ball?: EdgeDockState['dragBall'];
  dark: boolean;
  children?: ReactNode;
};

/**
 * While the dock is dragged, only its logo follows the pointer. After the drop, the logo fades out
 * there while the dock appears at its new place.
 */
export function EdgeDragStage({
  settlement,
  surface,
  ball = null,
  dark,
  children,
}: EdgeDragStageProps) {
  const theme = dark ? 'dark' : '';
  const arriving = settlement?.surface === surface ? settlement : null;
  const leaves = (settlement?.sourceSurface ?? settlement?.surface) === surface;
  const leaving = leaves ? settlement : null;

  const isAwaited = surface === 'release' ? leaving : arriving?.sourceSurface;
  usePaintedReport(surface, isAwaited ? settlement?.id : undefined);

  const frame = leaving && (leaving.sourceViewport ?? leaving.viewport);
  return (
    <>
      <div
        className="edge-native-stage"
        data-drag-ball={ball !== null || (leaving !== null && !arriving)}
        data-settling={arriving !== null}
        style={
          arriving
            ? {
                left: arriving.target.x - arriving.viewport.x,
                top: arriving.target.y - arriving.viewport.y,
                width: arriving.target.width,
                height: arriving.target.height,
              }
            : undefined
        }
      >
        {children}
      </div>
      {ball && (
        <div
          aria-hidden="true"
          className={`edge-drag-ball ${theme}`}
          style={{ left: ball.x - 24, top: ball.y - 24 }}
        >
          <EdgeBrandIcon />
        </div>
      )}
      {leaving && frame && (
        <div
          key={leaving.id}
          aria-hidden="true"
          className={`edge-drag-ghost ${theme}`}
          style={{ translate: `${leaving.from.x - frame.x}px ${leaving.from.y - frame.y}px` }}
        >
          <EdgeBrandIcon />
        </div>
      )}
    </>
  );
}

/** Reports the first drawn frame. Only then is the window shown, so that no old frame flashes up. */
function usePaintedReport(surface: EdgeSurface, id: number | undefined) {
  useEffect(() => {
    if (id === undefined) return;
    const action = surface === 'release' ? 'release-ready' : 'settlement-ready';
    let frame = requestAnimationFrame(() => {
      frame = requestAnimationFrame(() => void sendEdgeDockAction({ action, id }));
    });
    return () => cancelAnimationFrame(frame);
  }, [surface, id]);
}
