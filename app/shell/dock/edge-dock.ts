import type {
  EdgeDockActionPayload,
  EdgeDockAnswer,
  EdgeDockState,
  EdgeSurface,
} from '../../src/bridge/edgeDock';
import { replaceFile, safeReadJson } from '../files/json-files';
import type { Sender, ShellWindow, Stop } from '../runtime/desktopRuntime';
import { createBoardPlayback } from './board-playback';
import { createDockActions } from './dock-actions';
import { createDockDrag } from './dock-drag';
import { createDockHover } from './dock-hover';
import { createDockLayout } from './dock-layout';
import { createDockState, type DockState, type EdgeDockOptions } from './dock-state';
import { createDockTimers, type DockTimers } from './dock-timers';
import { createDockWindow } from './dock-window';
import { createIsland } from './island';
import { getEdgeDockState } from './published-state';
import { pickSavedState, readSavedState } from './saved-state';
import { createTimerCommand } from './timer-command';

const LOCATE_MS = 4000;
const WARM_PANEL_MS = 250;
const CHECK_PROXIMITY_MS = 40;

const SURFACES: readonly EdgeSurface[] = ['rail', 'panel', 'receiver', 'release'];

/**
 * The dock at the edge of the screen, with its windows and timers. Each of its parts does one
 * thing, by rules over the one state.
 */
export class EdgeDock {
  readonly options: EdgeDockOptions;
  readonly current: DockState;
  readonly timers: DockTimers;

  readonly frames: ReturnType<typeof createDockLayout>;
  readonly hover: ReturnType<typeof createDockHover>;
  readonly drag: ReturnType<typeof createDockDrag>;
  readonly island: ReturnType<typeof createIsland>;
  readonly focusTimer: ReturnType<typeof createTimerCommand>;
  readonly board: ReturnType<typeof createBoardPlayback>;

  private readonly actions: ReturnType<typeof createDockActions>;
  private readonly windows: Partial<Record<EdgeSurface, ShellWindow>> = {};
  private readonly stops: Stop[];
  private lastPushed = '';
  private lastMode = '';
  private geometryRequest = 0;

  constructor(options: EdgeDockOptions) {
    this.options = options;
    this.current = createDockState(options.reducedMotion);
    this.timers = createDockTimers(options.clock);
    this.frames = createDockLayout(this);
    this.hover = createDockHover(this);
    this.drag = createDockDrag(this);
    this.island = createIsland(this);
    this.focusTimer = createTimerCommand(this);
    this.board = createBoardPlayback(this);
    this.actions = createDockActions(this);

    void this.refreshDisplayLayouts();
    this.stops = [
      options.displays.onChange(() => {
        if (!this.current.enabled) return;
        this.frames.layout();
        void this.refreshDisplayLayouts();
      }),
      options.channels.handle('edge-dock:action', (sender, payload) =>
        this.isOwnPage(sender) ? this.action(payload as EdgeDockActionPayload) : { success: false },
      ),
    ];
  }

  /** Puts the dock where it was at the end of the last run. At the first start it stays off. */
  restore() {
    const { enabled, ...place } = readSavedState(safeReadJson(this.options.statePath, null));
    Object.assign(this.current, place);
    if (place.pinned) this.current.railMode = 'expanded';
    if (enabled) this.setEnabled(true, 'restore');
  }

  save(source = 'state') {
    const { current, options } = this;
    try {
      replaceFile(options.statePath, JSON.stringify(pickSavedState(current)));
    } catch (error) {
      options.onError('Failed to save the edge dock', error);
    }
    const { enabled, side } = current;
    const mode = `${enabled}:${side}`;
    if (mode === this.lastMode) return;
    this.lastMode = mode;
    options.onChange({ enabled, side, source });
  }

  state(): EdgeDockState {
    return getEdgeDockState(this.current, this.island.islandGeometry());
  }

  /** Sends the state to the dock's pages if it has changed, or always with `force`. */
  notify(force = false) {
    if (this.current.committingDrag) return;
    const state = this.state();
    const text = JSON.stringify(state);
    if (text === this.lastPushed && !force) return;
    this.lastPushed = text;
    for (const surface of SURFACES) this.find(surface)?.page.send('edge-dock:state', state);
  }

  /**
   * Does what a page of the dock asks for. The page gets the dock's whole state, unless the action
   * has an answer of its own.
   */
  action(payload: EdgeDockActionPayload): EdgeDockAnswer | Promise<EdgeDockAnswer> {
    const { action, ...fields } = payload ?? {};
    if (!Object.hasOwn(this.actions, action)) return { success: false };
    const run = this.actions[action] as (fields: object) => unknown;
    const answer = run(fields);
    if (answer !== undefined) return answer as EdgeDockAnswer;
    this.notify();
    return { success: true, ...this.state() };
  }

  find(surface: EdgeSurface): ShellWindow | undefined {
    const window = this.windows[surface];
    return window?.isDestroyed() ? undefined : window;
  }

  create(surface: EdgeSurface): ShellWindow {
    const window = createDockWindow(this, surface);
    this.windows[surface] = window;
    return window;
  }

  findOrCreate(surface: EdgeSurface): ShellWindow {
    return this.find(surface) ?? this.create(surface);
  }

  /** The window at the edge: the rail at a side; at the top the panel, which draws the whole island. */
  dockWindow(): ShellWindow | undefined {
    return this.find(this.current.side === 'top' ? 'panel' : 'rail');
  }

  setMode(mode: 'sidebar' | 'island') {
    const { current, timers } = this;
    if (mode !== 'sidebar' && mode !== 'island') return;
    const sidebar = current.side === 'left' ? 'left' : 'right';
    const side = mode === 'island' ? 'top' : sidebar;
    if (!current.enabled || current.side !== side) {
      this.leaveFullscreen();
      this.drag.finishDragSettlement();
      this.island.stopIslandAnimation();
      timers.cancel('railAnimation', 'hoverTimer', 'blurTimer', 'closeTimer', 'moveTimer');
      this.hover.closeModule();
      current.railMode = current.pinned || current.timerAlert ? 'expanded' : 'collapsed';
      current.side = side;
      this.setEnabled(true, `menu-${mode}`);
    }
    this.revealLocation();
  }

  /** Shows for some seconds where the dock is, since it may be only a few points wide. */
  revealLocation() {
    const { current, timers, frames } = this;
    const show = (locating: boolean) => {
      current.locating = locating;
      if (current.enabled && current.side !== 'top') frames.layout();
      this.notify();
    };
    show(true);
    timers.after('locationTimer', LOCATE_MS, () => show(false));
  }

  setEnabled(enabled: boolean, source = 'internal') {
    this.hover.cancelHoverPreview();
    this.current.enabled = Boolean(enabled);
    if (enabled) this.switchOn();
    else this.switchOff();
    this.save(source);
  }

  /** Asks where the notches are. If it is called again meanwhile, only the latest answer counts. */
  async refreshDisplayLayouts() {
    const request = ++this.geometryRequest;
    const layouts = await this.options.getDisplayLayouts?.().catch(() => null);
    if (request !== this.geometryRequest || !Array.isArray(layouts)) return;
    this.current.displayLayouts = layouts;
    if (this.current.enabled) this.frames.layout();
  }

  /** Whether a click on the dock has activated the application. The main window then stays as it is. */
  isHandlingActivation(): boolean {
    const { enabled, drag, committingDrag, dragSettlement } = this.current;
    const isMoving = Boolean(drag || committingDrag || dragSettlement);
    return enabled && (isMoving || this.hover.pointerInsideDock());
  }

  dispose() {
    this.current.disposed = true;
    this.current.drag = null;
    this.geometryRequest++;
    this.timers.end();
    this.island.stopIslandAnimation();
    this.save();
    for (const stop of this.stops) stop();
    for (const surface of SURFACES) {
      this.find(surface)?.destroy();
      delete this.windows[surface];
    }
  }

  private switchOn() {
    const { timers, frames } = this;
    if (!this.find('rail')) this.drag.watchMoves(this.create('rail'));
    timers.after('warmTimer', WARM_PANEL_MS, () => {
      if (this.find('panel')) return;
      this.create('panel');
      frames.layout();
    });
    if (!timers.isRunning('proximityTimer')) {
      timers.every('proximityTimer', CHECK_PROXIMITY_MS, () => this.hover.checkProximity());
    }
    frames.layout();
  }

  private switchOff() {
    const { current, timers } = this;
    this.island.stopIslandAnimation();
    timers.cancel('locationTimer', 'proximityTimer', 'warmTimer', 'moveTimer');
    current.locating = false;
    this.leaveFullscreen();
    this.drag.dropDrag();
    this.hover.closeModule();
    this.hover.collapse();
    this.find('rail')?.hide();
  }

  /** Ends the fullscreen of a player, since nothing else in the dock can move during it. */
  private leaveFullscreen() {
    if (!this.current.mediaFullscreen) return;
    const leaving = this.find('panel')?.page.run('document.exitFullscreen()');
    // The player may have left fullscreen by itself.
    leaving?.catch(() => {});
  }

  /** Whether a page of the dock asks, and not a frame that it embeds. */
  private isOwnPage({ pageId, isTopFrame }: Sender): boolean {
    return isTopFrame && SURFACES.some((surface) => this.find(surface)?.page.id === pageId);
  }
}
