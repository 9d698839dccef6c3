import { closeWindow } from '../channels/close-window';
import { safeReadJson, safeWriteJson } from '../files/json-files';
import type { QuickAddWindowPart, Shell } from '../main/shell';
import type { ShellWindow } from '../runtime/desktopRuntime';
import { waitForFirst } from '../runtime/waitForFirst';
import { installExternalWebLinks } from '../windows/external-web-links';
import { getDesktopWindowWebPreferences } from '../windows/shell-pages';
import { resolveDesktopTheme } from '../windows/themes';
import { createQuickAddWindowState } from './quick-add-window-state';

type Deps = Pick<
  Shell,
  | 'runtime'
  | 'files'
  | 'mainWindow'
  | 'quickAddWindow'
  | 'getPageAddress'
  | 'readRendererStorageItem'
>;

/** If the main window is busy, the page opens after this time, with the theme that was known last. */
const LONGEST_WAIT_MS = { first: 300, later: 50 };

/**
 * The quick-add window, which is created anew each time. Its place is remembered, and its text if it
 * was neither sent nor dropped.
 */
export function createQuickAddWindowPart(shell: Deps): QuickAddWindowPart {
  const { windows, displays } = shell.runtime;
  const state = createQuickAddWindowState({
    file: shell.files.quickAddWindowState,
    displays,
    getWindow: () => shell.quickAddWindow,
    getMainWindow: () => shell.mainWindow,
  });
  /** The theme that the main window had last, once it is known. */
  let mode: unknown;
  let text = String(safeReadJson(shell.files.quickAddText, ''));

  function createQuickAddWindow() {
    const open = shell.quickAddWindow;
    if (open?.isVisible()) {
      dismissQuickAdd();
      return;
    }
    if (open) return show(open);

    const window = windows.create({
      ...state.getQuickAddWindowBounds(),
      title: '快速新增任务',
      frame: 'none',
      isPanel: true,
      skipTaskbar: true,
      transparent: true,
      backgroundColor: '#00000000',
      page: getDesktopWindowWebPreferences(),
    });
    shell.quickAddWindow = window;
    installExternalWebLinks(window.page);
    window.on('readyToShow', () => void show(window));
    window.on('move', state.captureQuickAddWindowBounds);
    // A window also loses the focus while it closes.
    window.on('blur', () => closeWindow(window));
    window.on('close', saveQuickAddWindowState);
    window.on('closed', () => {
      shell.quickAddWindow = null;
    });
    void loadPage(window);
    return window;
  }

  /** Tells the page its theme from the start, as its first frame is there before it could ask. */
  async function loadPage(window: ShellWindow) {
    const asked = shell.readRendererStorageItem('nefo-darkmode-v3', 'light').then((stored) => {
      mode = stored;
    });
    const longestWait = mode === undefined ? LONGEST_WAIT_MS.first : LONGEST_WAIT_MS.later;
    await waitForFirst<void>((settle) => {
      void asked.then(settle);
      return [shell.runtime.clock.after(longestWait, settle)];
    });
    if (window.isDestroyed()) return;
    const theme = resolveDesktopTheme(mode ?? 'light', shell.runtime.appearance.isDark());
    const query = { theme, ...(text && { text }) };
    await window.page.load(shell.getPageAddress('quick-add.html', query));
  }

  function setQuickAddWindowHeight(height: unknown): number | null {
    const window = shell.quickAddWindow;
    if (!window) return null;
    const bounds = state.getQuickAddWindowBounds(Number(height));
    window.setBounds(bounds, { animate: true });
    return bounds.height;
  }

  function dismissQuickAdd() {
    text = '';
    closeWindow(shell.quickAddWindow);
  }

  function saveQuickAddWindowState() {
    state.saveQuickAddWindowState(state.captureQuickAddWindowBounds());
    safeWriteJson(shell.files.quickAddText, text, { ownerOnly: true });
  }

  return {
    createQuickAddWindow,
    setQuickAddWindowHeight,
    dismissQuickAdd,
    keepQuickAddText(next) {
      text = next;
    },
    saveQuickAddWindowState,
  };
}

function show(window: ShellWindow): ShellWindow {
  window.show();
  window.focus();
  return window;
}
