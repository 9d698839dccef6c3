/*
 * Draws the closed island as small buttons, from the dock's state and the shared timer and media
 * controls. The leading side offers media and timer buttons, or a home button if neither applies
 * and there is no notch. The trailing side prefers the confirmation of a finished run, then the
 * formatted time, then, without a notch, the dots. Presses go out through `controls` or as dock
 * actions. Both button components take their press handlers from `keptFromIsland`, so the island
 * around them does not react as well.
 */
import { CheckIcon, CoffeeIcon, PauseIcon, TargetIcon } from 'lucide-react';
import type { ComponentProps, MouseEvent, PointerEvent, ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import type { EdgeDockState, EdgeModule } from '../bridge/edgeDock';
import { sendEdgeDockAction } from '../bridge/sendEdgeDockAction';
import { splitReferenceSegments } from '../records/reference/referenceText';
import type { Task } from '../records/task/task';
import { BoardMediaGlyph } from './BoardMediaGlyph';
import { EDGE_MODULE_ITEMS, joinParts } from './edgeModules';
import type { DockControls } from './useDockControls';

type IslandCompactStatusProps = {
  dock: EdgeDockState;
  controls: DockControls;
  focusedTask: Task | null;
};

/** The closed island: timer and media beside the camera, and the focused task below. */
export function IslandCompactStatus({ dock, controls, focusedTask }: IslandCompactStatusProps) {
  const { t } = useTranslation();
  const { status, alert } = controls;
  const { boardPlaying, boardMediaAvailable, boardMediaBusy, boardMediaError } = dock;
  // With an inset, a gap is kept free between the two sides, and the home button and the dots are
  // left out. An idle island with a notch therefore shows at most the media button and the focused
  // task, unless an alert waits.
  const hasNotch = dock.islandInset > 0;
  // Playing media counts by itself, so the pause button stays even while the state does not call
  // the media available.
  const hasMedia = boardMediaAvailable || boardPlaying;
  // Any other state counts as idle and hides the timer button, the time and the line.
  const isTimerShown = status.state === 'running' || status.state === 'paused';

  const mediaLabel = boardPlaying ? 'pasteBoard.item.mediaPlaying' : 'common.play';
  // The action labels name what a press will do, so they are the reverse of the current state: a
  // running timer gets "pause". After a failed command, the failure text takes their place in the
  // button's label.
  const mediaAction = boardPlaying ? 'common.pause' : 'common.play';
  const timerAction = status.state === 'running' ? 'common.pause' : 'common.play';
  // The pause is checked before the mode, so a paused break shows the pause icon. Only a break
  // that is not paused shows the cup.
  const TimerIcon =
    status.state === 'paused' ? PauseIcon : status.mode === 'break' ? CoffeeIcon : TargetIcon;
  const HomeIcon = EDGE_MODULE_ITEMS.brainDump.Icon;

  // An alert outranks the timer here: the state becomes `finished` and the mode is that of the
  // alert, whatever the current status says.
  return (
    <div
      className="island-compact-content"
      data-state={alert ? 'finished' : isTimerShown ? status.state : 'idle'}
      data-mode={alert?.mode ?? status.mode}
      data-has-notch={hasNotch}
      data-has-task={focusedTask !== null}
    >
      <div className="island-compact-leading">
        {hasMedia && (
          <IslandStatusAction
            className="island-status-icon"
            busy={boardMediaBusy}
            label={joinParts(
              t(boardPlaying ? 'pasteBoard.item.mediaPlaying' : 'helpModal.board'),
              t(boardMediaError ? 'edgeDock.mediaControlFailed' : mediaAction),
            )}
            onClick={controls.toggleMedia}
          >
            <span role="img" aria-label={t(mediaLabel)}>
              <BoardMediaGlyph playing={boardPlaying} />
            </span>
          </IslandStatusAction>
        )}
        {isTimerShown && (
          <IslandStatusAction
            className="island-status-icon"
            busy={dock.focusCommandPending}
            label={joinParts(
              t('focusPill.title'),
              t(dock.focusControlError ? 'edgeDock.timerControlFailed' : timerAction),
            )}
            onClick={controls.toggleTimer}
          >
            <TimerIcon size={17} strokeWidth={1.8} />
          </IslandStatusAction>
        )}
        {!isTimerShown && !hasNotch && !hasMedia && (
          <IslandStatusAction
            className="island-status-icon"
            label={t('brainDump.title')}
            onClick={() => select('brainDump')}
          >
            <HomeIcon size={17} strokeWidth={1.8} />
            <span className="island-wordmark">Tavrin</span>
          </IslandStatusAction>
        )}
      </div>
      {hasNotch && <div className="island-camera-space" />}
      <div className="island-compact-trailing">
        {alert ? (
          <IslandStatusAction
            className="island-confirm-alert"
            label={t('common.confirm')}
            onClick={() => controls.confirmAlert(alert.id)}
          >
            <CheckIcon size={17} strokeWidth={2} />
          </IslandStatusAction>
        ) : isTimerShown ? (
          <IslandStatusAction
            className="island-compact-time"
            label={joinParts(t('focusPill.title'), status.formatted)}
            onClick={() => select('focus')}
          >
            {status.formatted}
          </IslandStatusAction>
        ) : (
          !hasNotch && (
            <IslandStatusAction
              className="island-module-dots"
              label={t('edgeDock.islandTitle')}
              onClick={() => void sendEdgeDockAction({ action: 'enter', surface: 'rail' })}
            >
              <i />
              <i />
              <i />
              <i />
            </IslandStatusAction>
          )
        )}
      </div>
      {isTimerShown && !alert && (
        <div className="island-timer-line">
          <div style={{ scale: `${Math.round(status.fraction * LINE_STEPS) / LINE_STEPS} 1` }} />
        </div>
      )}
      {focusedTask && (
        <div className="island-focused-task-row">
          <IslandInlineTask text={focusedTask.text} />
        </div>
      )}
    </div>
  );
}

/** The line has this many steps, each about a pixel. Smaller ones would redraw the screen for nothing. */
const LINE_STEPS = 300;

/**
 * Nothing waits for the reply to this action, hence `void`.
 */
const select = (module: EdgeModule) => void sendEdgeDockAction({ action: 'select', module });

type IslandStatusActionProps = {
  className: string;
  label: string;
  busy?: boolean;
  onClick: () => void;
  children: ReactNode;
};

function IslandStatusAction({
  className,
  label,
  busy = false,
  onClick,
  children,
}: IslandStatusActionProps) {
  // A busy button is marked with `aria-disabled` instead of `disabled`, so it can keep the focus
  // and still stops the press from reaching the island. Only `onClick` is skipped. `undefined`
  // leaves the attributes out when the button is not busy.
  return (
    <button
      type="button"
      className={`island-status-action ${className}`}
      aria-label={label}
      aria-disabled={busy || undefined}
      aria-busy={busy || undefined}
      {...keptFromIsland(() => !busy && onClick())}
    >
      {children}
    </button>
  );
}

/** A focused task. If the text does not fit, a tooltip shows all of it. */
function IslandInlineTask({ text }: { text: string }) {
  // References appear by their label and the rest as plain text, so both the button and its
  // tooltip show readable text instead of the stored form.
  const shown = splitReferenceSegments(text)
    .map((segment) => ('kind' in segment ? segment.label : segment.text))
    .join('');
  // Measured on each hover or focus, because the fit depends on the current width. The empty title
  // removes a tooltip that is no longer needed.
  const showRest = ({ currentTarget: chip }: { currentTarget: HTMLElement }) => {
    chip.title = chip.scrollWidth > chip.clientWidth ? shown : '';
  };
  return (
    <button
      type="button"
      className="island-inline-task"
      onPointerEnter={showRest}
      onFocus={showRest}
      {...keptFromIsland(() => select('brainDump'))}
    >
      {shown}
    </button>
  );
}

/** Keeps a press on a control from also dragging or opening the island below it. */
const keptFromIsland = (act: () => void): ComponentProps<'button'> => ({
  // The press and the click bubble separately, so each must be stopped: after stopping only the
  // press, the click would still reach the island.
  onPointerDown: (event: PointerEvent) => event.stopPropagation(),
  onClick(event: MouseEvent) {
    event.stopPropagation();
    act();
  },
});
