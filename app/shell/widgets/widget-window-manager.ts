import type { Result } from '../../src/bridge/requests';
import type {
  ListedWidget,
  WidgetDescriptor,
  WidgetType,
  WidgetWish,
} from '../../src/bridge/widgets';
import { createCommandId } from '../channels/command-id';
import { getWidgetsAlwaysOnTop } from '../files/desktop-preferences';
import { safeReadJson, safeWriteJson } from '../files/json-files';
import type { ShellFiles } from '../files/shell-files';
import type { ShellWindow } from '../runtime/desktopRuntime';
import { fitToDisplays } from '../windows/display-places';
import { getWidgetWindowBackgroundColor, type Theme } from '../windows/themes';
import { trackWindowState } from '../windows/window-state';
import { compareActivity, readStoredWidgets } from './stored-widgets';
import {
  createWidgetDescriptor,
  DEFAULT_WIDGET_BOUNDS,
  MAX_WIDGET_WINDOWS,
  sanitizeBounds,
  WIDGET_SUPPORTED_ACTIONS,
} from './widget-config';
import {
  buildInitialBounds,
  getRememberedStateForType,
  pinRememberedLayouts,
  readLayoutMemory,
  rememberWidgetState,
  type WidgetLayoutMemory,
} from './widget-layout-memory';
import { createWidgetWindow, type WidgetWindowDeps } from './widget-window';

type ManagerDeps = WidgetWindowDeps & {
  files: Pick<ShellFiles, 'widgets' | 'widgetLayouts' | 'widgetSnapshot'>;
  isQuitting: boolean;
  refreshTrayMenu: () => void;
  revealWidgetWindow: (id: string) => unknown;
  minimizeWidgetWindow: (id: string) => Promise<boolean>;
};

/** Restored widgets are shown after this time. By then, the main window is in front and has the focus. */
const SHOW_RESTORED_MS = 500;
const CAPTURE_BOUNDS_MS = 120;
const CAPTURE_AFTER_FULLSCREEN_MS = 180;
const MARK_AGAIN_MS = 100;

/**
 * All widgets: at most one of each kind. A widget exists from when the user opens it until its
 * window is closed. Those that are open when the application quits can come back at the next start.
 */
export class WidgetWindowManager {
  /** The windows by the id of their widget. */
  readonly windows = new Map<string, ShellWindow>();
  private readonly descriptors = new Map<string, WidgetDescriptor>();
  private layoutMemory: WidgetLayoutMemory = {};
  /**
   * Widgets that are entering or leaving fullscreen. Their bounds are not saved then, since the
   * user has not chosen them.
   */
  private readonly transitioning = new Set<string>();
  private readonly shell: ManagerDeps;

  constructor(shell: ManagerDeps) {
    this.shell = shell;
  }

  loadLayoutMemory() {
    const stored = safeReadJson(this.shell.files.widgetLayouts, {});
    this.layoutMemory = readLayoutMemory(stored, this.getTime());
  }

  restoreWidgets() {
    const stored = readStoredWidgets(safeReadJson(this.shell.files.widgets, []), this.getTime());
    for (const widget of stored) {
      const window = this.openWindow(widget);
      if (!widget.visible) continue;
      this.shell.runtime.clock.after(SHOW_RESTORED_MS, () => {
        if (!window.isDestroyed()) window.showInactive();
      });
    }
    this.saveDescriptors();
    this.shell.refreshTrayMenu();
  }

  /** Opens a widget. If there is one of this type, it comes to the front as it is. */
  createWidget(
    type: WidgetType,
    wish: WidgetWish = {},
  ): Result<{ widget: WidgetDescriptor; existing?: true }> {
    const existing = this.findWidgetByType(type);
    if (!existing && this.windows.size >= MAX_WIDGET_WINDOWS) {
      return { success: false, error: 'widget_limit_reached' };
    }
    const widget = existing ?? this.planWidget(type, wish);
    if (!this.windows.has(widget.id)) this.openWindow(widget);
    this.shell.revealWidgetWindow(widget.id);
    const shown = this.descriptors.get(widget.id) ?? widget;
    return { success: true, widget: shown, ...(existing && { existing: true }) };
  }

  /** The one that was idle for longest comes first. */
  listWidgets(): ListedWidget[] {
    return this.sortDescriptors().map((widget) => {
      const window = this.windows.get(widget.id);
      const fullScreen = window?.isFullScreen() ?? widget.fullScreen;
      return { ...widget, fullScreen, isOpen: window !== undefined };
    });
  }

  findWidgetByType(type: WidgetType): WidgetDescriptor | undefined {
    return [...this.descriptors.values()].find((widget) => widget.type === type);
  }

  findWidgetIdByWebContentsId(pageId: number): string | null {
    const entry = [...this.windows].find(([, { page }]) => page.id === pageId);
    return entry?.[0] ?? null;
  }

  hasWidget(id: string): boolean {
    return this.descriptors.has(id);
  }

  closeWidget(id: WidgetId): Result {
    const window = this.findWindow(id);
    if (!window) return refuse(id);
    window.close();
    return { success: true };
  }

  async minimizeWidget(id: WidgetId): Promise<Result> {
    const isGone = await this.shell.minimizeWidgetWindow(id ?? '');
    return isGone ? { success: true } : refuse(id);
  }

  closeAllWidgets() {
    for (const id of [...this.windows.keys()]) this.closeWidget(id);
  }

  /** The widget's record changes only when the window has got there. */
  toggleFullscreen(id: WidgetId): Result<{ fullScreen: boolean }> {
    const window = this.findWindow(id);
    if (!window) return refuse(id);
    const fullScreen = !window.isFullScreen();
    window.setFullScreen(fullScreen);
    return { success: true, fullScreen };
  }

  setTheme(id: WidgetId, wanted: unknown): Result<{ theme: Theme }> {
    const window = this.findWindow(id);
    if (!window) return refuse(id);
    const theme = wanted === 'dark' ? 'dark' : 'light';
    window.setBackgroundColor(getWidgetWindowBackgroundColor(theme));
    return { success: true, theme };
  }

  /**
   * Shows or hides the window's buttons on macOS, where they lie over the page. In fullscreen,
   * macOS does it itself.
   */
  setWindowButtonsVisible(id: WidgetId, visible: boolean): Result<{ visible: boolean }> {
    const window = this.findWindow(id);
    if (!window) return refuse(id);
    const isMac = this.shell.runtime.application.platform === 'darwin';
    if (isMac && !window.isFullScreen()) window.setButtonsVisible(visible);
    return { success: true, visible };
  }

  updateBounds(id: WidgetId, bounds: unknown): Result<{ widget: WidgetDescriptor }> {
    const old = this.descriptors.get(id ?? '');
    if (!old) return refuse(id);
    const wanted = sanitizeBounds(bounds, DEFAULT_WIDGET_BOUNDS[old.type]);
    const window = this.findWindow(id);
    window?.setBounds({ ...window.getBounds(), ...wanted });
    const widget = this.updateDescriptor(old.id, { bounds: wanted });
    return { success: true, widget: widget ?? old };
  }

  togglePin(
    id: WidgetId,
    pinned: boolean,
  ): Result<{ widget: WidgetDescriptor; alwaysOnTop: boolean }> {
    const widget = this.updateDescriptor(id ?? '', { pinned });
    if (!widget) return refuse(id);
    const window = this.findWindow(id);
    const before = window?.isAlwaysOnTop();
    this.applyPinnedState(widget.id);
    console.log('[Widget] Pinned', { id, pinned, before, after: window?.isAlwaysOnTop() });
    return { success: true, widget, alwaysOnTop: pinned };
  }

  /** Pins all widgets or none, also those that the user opens later. */
  setAllPinned(pinned: boolean): Result<{ pinned: boolean; widgets: ListedWidget[] }> {
    const now = this.getTime();
    this.layoutMemory = pinRememberedLayouts(this.layoutMemory, pinned, now);
    for (const [id, widget] of this.descriptors) {
      this.descriptors.set(id, { ...widget, pinned, updatedAt: now });
      this.applyPinnedState(id);
    }
    this.saveLayoutMemory();
    this.saveDescriptors();
    this.shell.refreshTrayMenu();
    return { success: true, pinned, widgets: this.listWidgets() };
  }

  /** Notes that the user wants to see the widget, so that the next start shows it again. */
  markWidgetShown(id: string) {
    this.updateDescriptor(id, { visible: true, lastActiveAt: this.getTime() }, { notify: true });
  }

  updateDescriptor(
    id: string,
    change: Partial<WidgetDescriptor>,
    { notify = false } = {},
  ): WidgetDescriptor | null {
    const old = this.descriptors.get(id);
    if (!old) return null;
    const widget = { ...old, updatedAt: this.getTime(), ...change };
    this.descriptors.set(id, widget);
    this.layoutMemory = rememberWidgetState(this.layoutMemory, widget, this.getTime());
    this.saveLayoutMemory();
    this.saveDescriptors();
    if (notify) this.shell.refreshTrayMenu();
    return widget;
  }

  /** What programs outside can read about the widgets. */
  getSnapshot(): { path: string; data: unknown } {
    const path = this.shell.files.widgetSnapshot;
    return { path, data: safeReadJson(path, this.buildSnapshot([])) };
  }

  private findWindow = (id: WidgetId): ShellWindow | undefined => this.windows.get(id ?? '');

  private planWidget(type: WidgetType, wish: WidgetWish): WidgetDescriptor {
    const { runtime, readDesktopPreferences } = this.shell;
    const workArea = runtime.displays.list()[0]?.workArea;
    const fallback = {
      bounds: workArea
        ? buildInitialBounds(type, workArea, this.windows.size)
        : DEFAULT_WIDGET_BOUNDS[type],
      pinned: getWidgetsAlwaysOnTop(readDesktopPreferences()),
    };
    const widgets = [...this.descriptors.values()];
    const last = getRememberedStateForType(this.layoutMemory, type, fallback, widgets);
    const fields = {
      id: `widget-${createCommandId(runtime.clock)}`,
      type,
      bounds: sanitizeBounds(wish.bounds, last.bounds),
      pinned: wish.pinned ?? last.pinned,
      fullScreen: wish.fullScreen ?? last.fullScreen,
    };
    return createWidgetDescriptor(fields, this.getTime());
  }

  /** Opens a hidden window for the widget, on a display that exists now. */
  private openWindow(remembered: WidgetDescriptor): ShellWindow {
    const { id, fullScreen, visible } = remembered;
    const { clock, displays } = this.shell.runtime;
    const bounds = fitToDisplays(remembered.bounds, displays.list());
    const widget = { ...remembered, bounds };
    const window = createWidgetWindow(this.shell, widget);
    this.descriptors.set(id, widget);
    this.windows.set(id, window);
    this.applyPinnedState(id);

    const stopWaiting = window.on('readyToShow', () => {
      stopWaiting();
      if (fullScreen && visible && !window.isFullScreen()) window.setFullScreen(true);
    });
    trackWindowState(window, () => this.captureWindowBounds(id), clock, CAPTURE_BOUNDS_MS);
    window.on('show', () => this.markWidgetActive(id));
    window.on('focus', () => this.markWidgetActive(id));
    // The page has faded out when its window was minimised.
    window.on('restore', () => {
      this.shell.sendCommandToWidget(id, { type: 'surface-transition', phase: 'show' });
    });
    window.on('willEnterFullScreen', () => this.startTransition(id, true));
    window.on('enterFullScreen', () => this.endTransition(id, true));
    window.on('willLeaveFullScreen', () => this.startTransition(id, false));
    window.on('leaveFullScreen', () => this.endTransition(id, false));
    window.on('closed', () => this.forgetWindow(id));
    return window;
  }

  /**
   * Notes that a widget was used, but not that it is visible: a window that hides from fullscreen
   * gets the focus on its way.
   */
  private markWidgetActive(id: string) {
    const { lastActiveAt = '' } = this.descriptors.get(id) ?? {};
    // A window that appears sends `show` and then `focus`. Both together count once.
    if (Math.abs(this.shell.runtime.clock.now() - Date.parse(lastActiveAt)) < MARK_AGAIN_MS) return;
    this.updateDescriptor(id, { lastActiveAt: this.getTime() }, { notify: true });
  }

  private startTransition(id: string, toFullScreen: boolean) {
    this.transitioning.add(id);
    const change = { id, transitioning: true, toFullScreen };
    this.findWindow(id)?.page.send('widget:fullscreen-transition', change);
  }

  private endTransition(id: string, toFullScreen: boolean) {
    this.updateDescriptor(id, { fullScreen: toFullScreen }, { notify: true });
    this.transitioning.delete(id);
    if (!toFullScreen) {
      this.setWindowButtonsVisible(id, false);
      const capture = () => this.captureWindowBounds(id);
      this.shell.runtime.clock.after(CAPTURE_AFTER_FULLSCREEN_MS, capture);
    }
    const page = this.findWindow(id)?.page;
    page?.send('widget:fullscreen-changed', { id, fullScreen: toFullScreen });
    page?.send('widget:fullscreen-transition', { id, transitioning: false, toFullScreen });
  }

  private captureWindowBounds(id: string) {
    const window = this.findWindow(id);
    const widget = this.descriptors.get(id);
    if (!window || !widget || this.transitioning.has(id)) return;
    if (window.isFullScreen() || window.isSimpleFullScreen()) return;
    const bounds = sanitizeBounds(window.getBounds(), DEFAULT_WIDGET_BOUNDS[widget.type]);
    this.updateDescriptor(id, { bounds });
  }

  /**
   * Forgets a widget whose window has closed. If the application is quitting, it stays in the file
   * for the next start.
   */
  private forgetWindow(id: string) {
    this.transitioning.delete(id);
    this.windows.delete(id);
    if (!this.shell.isQuitting) {
      this.descriptors.delete(id);
      this.saveDescriptors();
    }
    this.shell.refreshTrayMenu();
  }

  /** Does it twice, since some window managers ignore it while they are still busy with the window. */
  private applyPinnedState(id: string) {
    const apply = () => {
      const window = this.findWindow(id);
      const isPinned = this.descriptors.get(id)?.pinned;
      if (isPinned) window?.setAlwaysOnTop(true, 'floating', 1);
      else window?.setAlwaysOnTop(false, 'normal', 0);
    };
    apply();
    this.shell.runtime.clock.after(0, apply);
  }

  private sortDescriptors = () => [...this.descriptors.values()].sort(compareActivity);

  private saveDescriptors() {
    const { files } = this.shell;
    safeWriteJson(files.widgets, this.sortDescriptors());
    safeWriteJson(files.widgetSnapshot, this.buildSnapshot(this.listWidgets()));
  }

  private saveLayoutMemory() {
    safeWriteJson(this.shell.files.widgetLayouts, this.layoutMemory);
  }

  private buildSnapshot = (widgets: ListedWidget[]) => ({
    schemaVersion: 1,
    generatedAt: this.getTime(),
    widgets,
    supportedActions: WIDGET_SUPPORTED_ACTIONS,
  });

  private getTime = () => new Date(this.shell.runtime.clock.now()).toISOString();
}

/** Null if a page has named no widget. */
type WidgetId = string | null;

const refuse = (id: unknown): { success: false; error: string } => ({
  success: false,
  error: id && typeof id === 'string' ? 'widget_not_found' : 'invalid_widget_id',
});
