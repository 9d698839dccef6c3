/*
 * Draws the rail from the `dock` state it is given and turns input into actions or calls on
 * `controls`. It keeps no record of its own of being open: the handle only sends a request, and
 * the rail opens as new values of `railProgress` arrive. When that value crosses the limit, the
 * handle and the `nav` swap roles, one being inert while the other takes input. The buttons for
 * solo mode and media act directly, while those for notes and calendar open their module.
 */
import { ChevronsRightIcon, PinIcon, PinOffIcon } from 'lucide-react';
import type { CSSProperties, ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { EDGE_RAIL_HEIGHT, type EdgeDockState } from '../bridge/edgeDock';
import { sendEdgeDockAction } from '../bridge/sendEdgeDockAction';
import { useSoloMode } from '../tasks/useSoloMode';
import { BoardMediaGlyph } from './BoardMediaGlyph';
import { EdgeBrandIcon } from './EdgeBrandIcon';
import { EdgeFocusButton } from './EdgeFocusButton';
import { EdgeRailShape } from './EdgeRailShape';
import { EDGE_MODULE_ITEMS, joinParts } from './edgeModules';
import { LocationOutline } from './LocationOutline';
import { ModuleButton } from './ModuleButton';
import { sideHandleOutlinePath } from './outlinePaths';
import type { DockControls } from './useDockControls';
import { useEdgeSlide } from './useEdgeSlide';
import type { useGrip } from './useGrip';
import { useRailFocus } from './useRailFocus';

type EdgeRailProps = {
  dock: EdgeDockState;
  controls: DockControls;
  grip: ReturnType<typeof useGrip>;
};

/** From this progress on the rail reacts to presses. Before, its buttons are still moving. */
const USABLE_FROM = 0.8;

const enterRail = () => void sendEdgeDockAction({ action: 'enter', surface: 'rail' });
const leaveRail = () => void sendEdgeDockAction({ action: 'leave' });

/** At a side of the screen, a handle that opens into a column of buttons. At the top, a row of them. */
export function EdgeRail({ dock, controls, grip }: EdgeRailProps) {
  const { t } = useTranslation();
  const { side, railMode, railProgress, pinned, locating } = dock;
  const isIsland = side === 'top';
  // At 0.7 the handle takes input and the `nav` is inert; at 0.8 it is the other way round. Both
  // depend on this one value, so that the keyboard never finds the two in use together.
  const isUsable = railProgress >= USABLE_FROM;
  // Called at the top of the screen too, since React needs the same hooks in each render; there,
  // the result is just not used. It is spread last on the outer element, so a handler in it would
  // replace an earlier one of the same name.
  const slide = useEdgeSlide();
  // Needs to know of the change because the focused handle becomes inert at that moment and cannot
  // keep the focus. The hook gets hold of the handle and the first button through the refs it
  // returns.
  const focus = useRailFocus(isUsable);
  const pinLabel = t(pinned ? 'edgeDock.unpin' : 'edgeDock.pin');
  // Hands the height and the progress to the stylesheet as custom properties. React's style type
  // does not know such names, hence the cast where it is used.
  const size = { '--edge-rail-height': `${EDGE_RAIL_HEIGHT}px`, '--edge-open': railProgress };

  return (
    <div
      className={`edge-rail-window edge-${side}`}
      data-locating={locating}
      data-dragging={dock.dragging}
      style={size as CSSProperties}
      onPointerEnter={enterRail}
      onPointerLeave={leaveRail}
      {...focus.handlers}
      {...(!isIsland && slide)}
    >
      <button
        ref={focus.handle}
        type="button"
        className={`edge-handle edge-${side} edge-handle-${railMode}`}
        aria-label={t(isIsland ? 'edgeDock.islandExpand' : 'edgeDock.title')}
        inert={isUsable}
        onFocus={enterRail}
        onClick={enterRail}
      >
        {!isIsland && locating && (
          <LocationOutline
            className="edge-handle-location-outline"
            pathBuilder={sideHandleOutlinePath}
          />
        )}
      </button>
      <nav
        className={`edge-rail edge-${side} ${dock.active ? 'has-panel' : ''}`}
        aria-label={t(isIsland ? 'edgeDock.islandTitle' : 'edgeDock.title')}
        inert={!isUsable}
      >
        {!isIsland && <EdgeRailShape isLocating={locating} isOpen={railProgress === 1} />}
        <button
          ref={focus.firstButton}
          type="button"
          className="edge-grip"
          aria-label={t('edgeDock.move')}
          title={t('edgeDock.move')}
          {...grip}
        >
          <EdgeBrandIcon />
        </button>
        <BrainDumpButton controls={controls} />
        <BoardButton dock={dock} controls={controls} />
        <OpeningButton module="notes" dock={dock} />
        <OpeningButton module="calendar" dock={dock} />
        <EdgeFocusButton dock={dock} controls={controls} />
        <hr className="edge-divider" />
        <button
          type="button"
          className="edge-tool"
          aria-label={pinLabel}
          title={pinLabel}
          aria-pressed={pinned}
          onClick={() => void sendEdgeDockAction({ action: 'pin' })}
        >
          {pinned ? <PinOffIcon size={16} /> : <PinIcon size={16} />}
        </button>
        <button
          type="button"
          className="edge-tool edge-hide"
          aria-label={t('edgeDock.hide')}
          title={t('edgeDock.hide')}
          onClick={() => void sendEdgeDockAction({ action: 'disable' })}
        >
          <ChevronsRightIcon size={16} />
        </button>
      </nav>
    </div>
  );
}

const ICON = { size: 22, strokeWidth: 1.6 };

/** A press turns solo mode on or off, in which all windows show a single task. */
function BrainDumpButton({ controls }: Pick<EdgeRailProps, 'controls'>) {
  const { t } = useTranslation();
  const { isSoloMode, toggleSoloMode } = useSoloMode();
  const { labelKey, Icon } = EDGE_MODULE_ITEMS.brainDump;
  const hint = t(isSoloMode ? 'brainDump.soloModeExit' : 'brainDump.soloModeHint');
  return (
    <ModuleButton
      module="brainDump"
      aria-label={joinParts(t(labelKey), hint)}
      title={t(labelKey)}
      aria-pressed={isSoloMode}
      onClick={() => {
        // Solo mode is not part of `dock`, so this goes through the hook and not through
        // `sendEdgeDockAction`.
        toggleSoloMode();
        controls.playSound('click');
      }}
    >
      <Icon {...ICON} />
    </ModuleButton>
  );
}

/** A press plays or pauses the board's media. Without media, it opens the board. */
function BoardButton({ dock, controls }: Pick<EdgeRailProps, 'dock' | 'controls'>) {
  const { t } = useTranslation();
  const { boardMediaAvailable, boardMediaBusy, boardMediaError, boardPlaying } = dock;
  // Stays falsy without an error. Then `message` is falsy too, so the usual icon is drawn, and
  // `joinParts` leaves the part out: the label reads `Workspace Board · Play`. After a failure,
  // the text stands in both the label and the button.
  const failure = boardMediaError && t('edgeDock.mediaControlFailed');
  const message = failure && (
    <span role="status" className="edge-control-failed">
      {failure}
    </span>
  );
  const label = joinParts(t(EDGE_MODULE_ITEMS.board.labelKey), failure);
  // The failure is passed on here as well, so that it is still shown when there are no media left
  // to control.
  if (!boardMediaAvailable) {
    return (
      <OpeningButton module="board" dock={dock} busy={boardMediaBusy} label={label}>
        {message}
      </OpeningButton>
    );
  }

  // Names what the next press does, not the present state: while media play, the label says
  // `Pause`. The state itself is given by `aria-pressed` and the hidden status below.
  const action = t(boardPlaying ? 'common.pause' : 'common.play');
  return (
    <ModuleButton
      module="board"
      opensByArrow
      busy={boardMediaBusy}
      aria-label={joinParts(label, action)}
      title={joinParts(action, t('edgeDock.openBoardHint'))}
      aria-pressed={boardPlaying}
      onClick={controls.toggleMedia}
    >
      {message || <BoardMediaGlyph playing={boardPlaying} />}
      {boardPlaying && !message && (
        <span role="status" className="sr-only" aria-label={t('pasteBoard.item.mediaPlaying')} />
      )}
    </ModuleButton>
  );
}

type OpeningButtonProps = Pick<EdgeRailProps, 'dock'> & {
  /**
   * `brainDump` and `focus` are absent because a press on their buttons does something other than
   * open the module.
   */
  module: 'board' | 'notes' | 'calendar';
  busy?: boolean;
  /**
   * Replaces the module's name for screen readers only; the `title` keeps the plain name.
   */
  label?: string;
  /** Replaces the icon. */
  children?: ReactNode;
};

/**
 * Asks the dock to select its module, and does nothing while `busy`, so that a request under way
 * is not sent twice. The pressed look follows `dock.active`, so it changes when the dock's new
 * state arrives, not at the click itself. A falsy child, such as the board's message when nothing
 * failed, gives way to the icon.
 */
function OpeningButton({ module, dock, busy, label, children }: OpeningButtonProps) {
  const { t } = useTranslation();
  const { labelKey, Icon } = EDGE_MODULE_ITEMS[module];
  return (
    <ModuleButton
      module={module}
      busy={busy}
      aria-label={label ?? t(labelKey)}
      title={t(labelKey)}
      aria-pressed={dock.active === module}
      onClick={() => !busy && void sendEdgeDockAction({ action: 'select', module })}
    >
      {children || <Icon {...ICON} />}
    </ModuleButton>
  );
}
