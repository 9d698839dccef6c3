/*
 * Builds the window of one widget and starts to load its page. The handlers for media fullscreen,
 * links and crashes are installed before loading begins, so that they are in place for whatever
 * the page does first. The window is returned while the page is still loading. The language
 * follows later through the widget's id, so the caller must have registered the window under that
 * id by then.
 */
import type { WidgetCommand } from '../../src/bridge/pushes';
import type { WidgetDescriptor, WidgetType } from '../../src/bridge/widgets';
import type { DesktopPreferences } from '../files/desktop-preferences';
import type { DesktopRuntime, ShellWindow } from '../runtime/desktopRuntime';
import { waitForRenderer } from '../storage/renderer-ready';
import { getDesktopLocale, getDesktopUiStrings } from '../texts/desktop-locale';
import { installExternalWebLinks } from '../windows/external-web-links';
import { installMediaFullscreen } from '../windows/media-fullscreen';
import { reloadAfterCrash } from '../windows/reload-after-crash';
import { getDesktopWindowWebPreferences } from '../windows/shell-pages';
import { getWidgetWindowBackgroundColor } from '../windows/themes';
import { MIN_HEIGHT, MIN_WIDTH } from './widget-config';

/**
 * What a widget's window needs of the shell. This is no `Pick` of `Shell`, since that type contains
 * the widgets.
 */
export type WidgetWindowDeps = {
  runtime: DesktopRuntime;
  readDesktopPreferences: () => DesktopPreferences;
  getPageAddress: (page: string, query: Record<string, string>) => string;
  openExternalSafely: (url: string) => boolean;
  sendCommandToWidget: (id: string, command: WidgetCommand) => boolean;
};

export const getWidgetTitle = (type: WidgetType, locale: unknown): string =>
  getDesktopUiStrings(locale).widgets[type];

/** Creates a hidden window with the page of one module. */
export function createWidgetWindow(
  shell: WidgetWindowDeps,
  { id, type, bounds }: WidgetDescriptor,
): ShellWindow {
  const { application, appearance, clock, windows } = shell.runtime;
  const isMac = application.platform === 'darwin';
  // Reads the preferences at each call, so a language changed while the page loads is the one the
  // page receives.
  const getLanguage = () =>
    getDesktopLocale(shell.readDesktopPreferences(), null, application.locale);

  const window = windows.create({
    ...bounds,
    minWidth: MIN_WIDTH,
    minHeight: MIN_HEIGHT,
    title: getWidgetTitle(type, getLanguage()),
    frame: 'inset',
    skipTaskbar: true,
    backgroundColor: getWidgetWindowBackgroundColor(appearance.isDark() ? 'dark' : 'light'),
    page: {
      ...getDesktopWindowWebPreferences({ allowAutoplay: true }),
      resizeForFullscreen: false,
    },
  });
  installMediaFullscreen(window, { platform: application.platform });
  installExternalWebLinks(window.page, shell.openExternalSafely);
  reloadAfterCrash(window, clock);
  // The buttons lie over the page on macOS, so they start hidden until `setWindowButtonsVisible`
  // of the manager shows them.
  if (isMac) window.setButtonsVisible(false);
  // Of all types, only notes follow the user to every workspace, even over an application in
  // fullscreen.
  if (isMac && type === 'notes') window.setVisibleOnAllWorkspaces(true, { onFullScreen: true });

  const { page } = window;
  page.onLoad(() => {
    const place = {
      title: window.getTitle(),
      address: page.getAddress(),
      bounds: window.getBounds(),
    };
    console.log('[Widget] Window loaded', { id, type, ...place });
  });
  // The query tells the page which widget it is, as all types load the same `widget.html`.
  void page.load(shell.getPageAddress('widget.html', { type, id }));
  void waitForRenderer(window, clock).then((ready) => {
    if (ready) shell.sendCommandToWidget(id, { type: 'language-changed', language: getLanguage() });
  });
  return window;
}
