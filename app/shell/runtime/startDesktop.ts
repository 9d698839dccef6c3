import { mkdtempSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { setTimeout } from 'node:timers/promises';
import type { Page } from 'playwright';
import { fetchPublic } from '../../api/fetchPublic';
import { startShell } from '../main';
import { createChromiumRuntime } from './chromium/chromiumRuntime';
import type { ChromiumWindow } from './chromium/chromiumWindows';
import type { PlayedDisplay } from './chromium/playedSystem';
import type { Network, Rectangle } from './desktopRuntime';

export type DesktopOptions = {
  /** The user's folder, with page storage inside. A new one unless given. */
  folder?: string;
  /** The built pages. */
  pages?: string;
  /** The folder of the built server for assistants. */
  mcp?: string;
  platform?: 'darwin' | 'win32';
  arch?: 'arm64' | 'x64';
  locale?: string;
  packaged?: boolean;
  openedAtLogin?: boolean;
  dark?: boolean;
  displays?: PlayedDisplay[];
  /** What page storage holds before the first page opens, by storage key. */
  records?: Record<string, unknown>;
  headless?: boolean;
  /** Whether pages and shell can reach other machines. */
  online?: boolean;
  /** Answers the shell's own requests to other sites. Unless this or `online` is given, they all fail. */
  fetch?: Network['fetch'];
  /** The same for addresses that come from pages. */
  fetchPublic?: Network['fetchPublic'];
};

export type Desktop = Awaited<ReturnType<typeof startDesktop>>;
export type DesktopWindow = NonNullable<ReturnType<typeof showWindow>>;

const DISPLAY: PlayedDisplay = {
  id: 1,
  bounds: { x: 0, y: 0, width: 1440, height: 900 },
  workArea: { x: 0, y: 25, width: 1440, height: 875 },
};
const LONGEST_WAIT_MS = 15_000;

/** Starts the whole application over Chromium. With the result, a test can do everything that a user does. */
export async function startDesktop(options: DesktopOptions = {}) {
  const { online = false, folder = mkdtempSync(join(tmpdir(), 'tavrin-')) } = options;
  const { runtime, hand, stack, ended } = await createChromiumRuntime({
    folder,
    pages: resolve(options.pages ?? 'app/dist'),
    mcp: resolve(options.mcp ?? '.cache/mcp'),
    platform: options.platform ?? 'darwin',
    arch: options.arch ?? 'arm64',
    locale: options.locale ?? 'en-US',
    isPackaged: options.packaged ?? true,
    wasOpenedAtLogin: options.openedAtLogin ?? false,
    isDark: options.dark ?? false,
    displays: options.displays ?? [DISPLAY],
    records: options.records ?? {},
    isHeadless: options.headless ?? true,
    isOnline: online,
    fetch: options.fetch ?? (online ? fetch : refuse),
    fetchPublic: options.fetchPublic ?? (online ? fetchPublic : refuse),
    version: readVersion(),
  });
  const shell = await startShell(runtime);
  if (!shell) throw new Error('Tavrin runs already with this folder, and is in front now.');

  /** All windows that exist, the front one last. */
  const windows = () => stack.flatMap((window) => showWindow(window) ?? []);

  return {
    ...hand,
    /** Another start with this folder continues with the same data. */
    folder,
    windows,
    /** Waits for the visible window whose address holds this text. */
    async window(address: string): Promise<DesktopWindow> {
      for (let waited = 0; waited < LONGEST_WAIT_MS; waited += 5) {
        const found = windows().findLast(
          (window) => window.visible && window.address.includes(address),
        );
        if (found) return found;
        await setTimeout(5);
      }
      const shown = windows().map(({ address, visible }) => `${address} ${visible}`);
      throw new Error(`No visible window shows "${address}", but there are: ${shown.join(', ')}`);
    },
    /** Quits like a user does, and waits until everything has ended. */
    async quit() {
      runtime.application.quit();
      await ended;
    },
    /** The shell itself, for everything that a user can't reach. */
    shell,
    ended,
  };
}

/** Describes a window. Each property is read again whenever somebody uses it. */
function showWindow(window: ChromiumWindow) {
  const page: Page | undefined = window.getBrowserPage();
  if (!page) return null;
  return {
    id: window.id,
    /** The real page, as Playwright has it. */
    page,
    get address() {
      return page.url();
    },
    get title() {
      return window.getTitle();
    },
    get bounds() {
      return window.getBounds();
    },
    get visible() {
      return window.isVisible() && !window.isMinimized();
    },
    get focused() {
      return window.isFocused();
    },
    get alwaysOnTop() {
      return window.isAlwaysOnTop();
    },
    /** Whether clicks go through to what lies below the window. */
    get clickThrough() {
      return window.isClickThrough();
    },
    /** What macOS shows behind the page. */
    get material() {
      return window.getMaterial();
    },
    get fullScreen() {
      return window.isFullScreen() || window.isSimpleFullScreen();
    },
    async close() {
      window.close();
      await window.closed();
    },
    minimize: window.minimize,
    restore: window.restore,
    setBounds: (bounds: Rectangle) => window.setBounds(bounds),
  };
}

const refuse = async () => {
  throw new TypeError('fetch failed');
};

const readVersion = (): string =>
  JSON.parse(readFileSync(new URL('../../../package.json', import.meta.url), 'utf8')).version;
