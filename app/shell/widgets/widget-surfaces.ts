/*
 * Shows and hides widget windows, sends commands to their pages, and answers the shortcuts that
 * toggle a widget or, while a main window has the focus, pass a command to that window instead.
 * The windows and their records belong to the widget window manager; the only state kept here is
 * the set of ids whose pages are fading out. Hiding and minimising send the fade first and touch
 * the window once its time is over. A reveal in between takes the id out of the set, which calls
 * the hiding off.
 */
import type { DesktopCommand, WidgetCommand } from '../../src/bridge/pushes';
import type { WidgetType } from '../../src/bridge/widgets';
import { createCommandId } from '../channels/command-id';
import type { Shell, WidgetSurfaces } from '../main/shell';
import type { ShellWindow } from '../runtime/desktopRuntime';
import { waitForRenderer } from '../storage/renderer-ready';
import { normalizeDesktopLocale } from '../texts/desktop-locale';
import { bringOntoDisplay } from '../windows/display-places';
import { hideWindow } from '../windows/hide-window';
import { getWidgetTitle } from './widget-window';

/** The page fades out before its window is hidden, and fades in after the window is shown. */
const WIDGET_HIDE_ANIMATION_MS = 90;
const SHOW_TRANSITION_MS = 16;

const SHOW = { type: 'surface-transition', phase: 'show' } as const;
const HIDE = { type: 'surface-transition', phase: 'hide' } as const;

type Deps = Pick<
  Shell,
  'runtime' | 'widgetWindowManager' | 'hasFocusedMainWindow' | 'sendCommandToMainWindow'
>;

/** Shows and hides widgets, and sends them commands. */
export function createWidgetSurfaces(shell: Deps): WidgetSurfaces {
  const { clock, displays } = shell.runtime;
  const leaving = new Set<string>();
  const findWindow = (id: string) => shell.widgetWindowManager.windows.get(id);

  function sendCommandToWidget(id: string, command: WidgetCommand): boolean {
    const window = findWindow(id);
    window?.page.send('widget:command', { ...command, commandId: createCommandId(clock) });
    // True says only that the widget has a window, not that its page has acted on the command.
    return window !== undefined;
  }

  function syncWidgetLanguage(locale: unknown) {
    const language = normalizeDesktopLocale(locale);
    for (const { id, type } of shell.widgetWindowManager.listWidgets()) {
      findWindow(id)?.setTitle(getWidgetTitle(type, language));
      sendCommandToWidget(id, { type: 'language-changed', language });
    }
  }

  function getExpandedWidgetByType(type: WidgetType): string | null {
    const id = shell.widgetWindowManager.findWidgetByType(type)?.id ?? '';
    const window = findWindow(id);
    // A minimised widget does not count as expanded, so its shortcut brings it back instead of
    // collapsing it.
    return window?.isVisible() && !window.isMinimized() ? id : null;
  }

  function revealWidgetWindow(id: string): ShellWindow | null {
    const window = findWindow(id);
    if (!window) return null;
    // Calls off a fade that is still running. If hiding starts at 0 ms and this runs at 50 ms,
    // `fadeAway` finds the id gone at 90 ms and answers null, so the window stays.
    leaving.delete(id);
    clock.after(SHOW_TRANSITION_MS, () => sendCommandToWidget(id, SHOW));
    // Done before the window is shown, so that it does not appear where no display is left.
    bringOntoDisplay(window, displays.list());
    if (window.isMinimized()) window.restore();
    // This comes first, or the events of the window would save the widget once more while the user
    // waits.
    shell.widgetWindowManager.markWidgetShown(id);
    window.show();
    window.focus();
    return window;
  }

  async function collapseWidgetWindow(id: string): Promise<boolean> {
    const window = await fadeAway(id);
    if (!window) return false;
    hideWindow(window);
    // The record now says hidden, so the next start opens the widget without showing it.
    // `minimizeWidgetWindow` leaves the record alone, and a minimised widget is shown again.
    shell.widgetWindowManager.updateDescriptor(id, { visible: false }, { notify: true });
    return true;
  }

  async function minimizeWidgetWindow(id: string): Promise<boolean> {
    const window = await fadeAway(id);
    window?.minimize();
    return window !== null;
  }

  /** Fades the page out. Answers null if the widget has closed meanwhile, or is to be shown again. */
  async function fadeAway(id: string): Promise<ShellWindow | null> {
    leaving.add(id);
    sendCommandToWidget(id, HIDE);
    await new Promise<void>((resolve) => clock.after(WIDGET_HIDE_ANIMATION_MS, resolve));
    // The window is looked up after the wait, since it may have closed. If two fades of one widget
    // overlap, the first to end takes the id and the other gets null.
    return (leaving.delete(id) && findWindow(id)) || null;
  }

  async function handleWidgetShortcut(
    type: WidgetType,
    mainCommand: MainCommand,
    widgetCommand?: WidgetCommand,
  ): Promise<boolean> {
    if (shell.hasFocusedMainWindow()) return shell.sendCommandToMainWindow({ type: mainCommand });
    const expanded = getExpandedWidgetByType(type);
    if (expanded) return collapseWidgetWindow(expanded);
    const created = shell.widgetWindowManager.createWidget(type);
    if (!created.success) return false;
    const { id } = created.widget;
    // The command has to wait until the page is ready. The id is looked up again because
    // `createWidget` answers with the record, not the window.
    const window = await waitForRenderer(findWindow(id) ?? null, clock);
    if (window && widgetCommand) sendCommandToWidget(id, widgetCommand);
    return window !== null;
  }

  return {
    sendCommandToWidget,
    syncWidgetLanguage,
    getExpandedWidgetByType,
    revealWidgetWindow,
    collapseWidgetWindow,
    minimizeWidgetWindow,
    openQuickCaptureWidget: () =>
      handleWidgetShortcut('brainDump', 'focus-brain-dump', { type: 'focus-brain-dump-input' }),
    openBoardWidget: () =>
      handleWidgetShortcut('board', 'focus-board', { type: 'focus-board-input' }),
    openCalendarWidget: () => handleWidgetShortcut('calendar', 'focus-calendar'),
    toggleFocusTimerSurface: () => handleWidgetShortcut('focus', 'toggle-focus-timer'),
  };
}

/**
 * These commands are sent to the main window with nothing but their type.
 */
type MainCommand = Exclude<
  DesktopCommand['type'],
  'add-task' | 'complete-task' | 'open-sos' | 'show-reference' | 'start-focus-timer'
>;
