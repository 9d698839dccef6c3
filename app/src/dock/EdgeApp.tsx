/*
 * Draws one of the dock's two surfaces from the shared dock state. Hooks add the theme, the timer
 * controls, the focused task and the grip, and a summary of what is visible goes to
 * useDockReports. The rail is created once and placed either directly on the drag stage or inside
 * the panel window, depending on the surface.
 */
import { useEdgeDockState } from '../hooks/useEdgeDockState';
import { EdgeDragStage } from './EdgeDragStage';
import { EdgePanelWindow } from './EdgePanelWindow';
import { EdgeRail } from './EdgeRail';
import { useDockControls } from './useDockControls';
import { useDockReports } from './useDockReports';
import { useEdgeTheme } from './useEdgeTheme';
import { useGrip } from './useGrip';
import { useRestingPointer } from './useRestingPointer';
import { useSoloFocusTask } from './useSoloFocusTask';

type EdgeAppProps = { surface: 'rail' | 'panel' };

/** The dock's page: draws what the desktop application says, and reports what the user does. */
export function EdgeApp({ surface }: EdgeAppProps) {
  const dock = useEdgeDockState();
  const isIsland = dock.side === 'top';
  const theme = useEdgeTheme(isIsland);
  const controls = useDockControls(dock);
  const focusedTask = useSoloFocusTask();
  const grip = useGrip();

  const { status, alert } = controls;
  // A pending alert counts as a shown timer, even when the status is neither running nor paused.
  useDockReports({
    surface,
    isTimerShown: alert !== null || status.state === 'running' || status.state === 'paused',
    isTaskShown: focusedTask !== null,
    isAlertPending: alert !== null,
  });

  // At the top of the screen the panel contains the rail, and the rail surface stays empty. At
  // other sides it is the reverse.
  const hasRail = surface === (isIsland ? 'panel' : 'rail');
  const isRailOpen = dock.railMode === 'expanded' && dock.railProgress >= 1;
  useRestingPointer(hasRail && isRailOpen, dock.side);

  const rail = hasRail && <EdgeRail dock={dock} controls={controls} grip={grip} />;
  return (
    <EdgeDragStage
      settlement={dock.dragSettlement}
      surface={surface}
      ball={hasRail ? dock.dragBall : null}
      dark={isIsland}
    >
      {surface === 'rail' ? (
        rail
      ) : (
        <EdgePanelWindow
          dock={dock}
          theme={theme}
          controls={controls}
          focusedTask={focusedTask}
          rail={rail}
        />
      )}
    </EdgeDragStage>
  );
}
