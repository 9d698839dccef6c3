import type { SettingsWindowPart, Shell } from '../main/shell';
import type { ShellWindow } from '../runtime/desktopRuntime';
import { installExternalWebLinks } from '../windows/external-web-links';
import { reloadAfterCrash } from '../windows/reload-after-crash';
import { getDesktopWindowWebPreferences } from '../windows/shell-pages';

type Deps = Pick<
  Shell,
  | 'runtime'
  | 'settingsWindow'
  | 'getPageAddress'
  | 'getDesktopSettingsState'
  | 'notifySettingsWindow'
  | 'sendSettingsTab'
  | 'openExternalSafely'
>;

export function createSettingsWindowPart(shell: Deps): SettingsWindowPart {
  const { windows, clock } = shell.runtime;

  function createSettingsWindow({ tab }: { tab?: unknown } = {}) {
    // A window that still has to load gets the tab afterwards.
    shell.sendSettingsTab(tab);
    const open = shell.settingsWindow;
    if (open) {
      show(open);
      void shell.notifySettingsWindow();
      return open;
    }

    const window = windows.create({
      width: 980,
      height: 720,
      minWidth: 860,
      minHeight: 620,
      title: 'Tavrin 设置',
      frame: 'inset',
      backgroundColor: '#f4f7fb',
      page: getDesktopWindowWebPreferences(),
    });
    shell.settingsWindow = window;
    installExternalWebLinks(window.page, shell.openExternalSafely);
    window.page.onOpenWindow((address) => {
      // In a development run, the address begins with `http:`, and the browser has opened it
      // already.
      if (address === shell.getPageAddress(DOCUMENTS) && address.startsWith('file:')) {
        showDocuments(address);
      }
    });
    reloadAfterCrash(window, clock);
    window.on('readyToShow', () => show(window));
    window.page.onLoad(() => {
      void showState(window);
      shell.sendSettingsTab();
    });
    window.on('closed', () => {
      shell.settingsWindow = null;
    });
    void window.page.load(shell.getPageAddress('settings.html'));
    return window;
  }

  /**
   * Sends the settings. Reading the pages' shortcuts takes long if the main window has to load
   * first, so after a moment everything else is sent without them.
   */
  async function showState(window: ShellWindow) {
    const stopWaiting = clock.after(LONGEST_BLANK_MS, () => {
      if (window.isDestroyed()) return;
      window.page.send('settings:state', shell.getDesktopSettingsState());
    });
    await shell.notifySettingsWindow();
    stopWaiting();
  }

  function showDocuments(address: string) {
    const page = getDesktopWindowWebPreferences();
    const window = windows.create({ width: 860, height: 720, title: 'TAVRIN API', page });
    installExternalWebLinks(window.page, shell.openExternalSafely);
    window.on('readyToShow', () => show(window));
    void window.page.load(address);
  }

  return { createSettingsWindow };
}

const LONGEST_BLANK_MS = 300;

/** The page that explains how other programs use the task interface. It comes with the application. */
const DOCUMENTS = 'cloud-api-docs.html';

function show(window: ShellWindow) {
  if (window.isMinimized()) window.restore();
  window.show();
  window.focus();
}
