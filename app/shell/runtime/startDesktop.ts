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
  /** The per-user folder, with page storage inside. A fresh one unless given. */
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
  /** Values by storage key, before the first page opens. */
  records?: Record<string, unknown>;
  headless?: boolean;
  /** Whether pages and shell reach other machines. */
  online?: boolean;
  /** Answers what the shell asks of other sites. Without it they are out of reach. */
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

/** The whole application over Chromium, with a hand for all that a user does to it. */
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
    /** Another start with this folder goes on where this one ends. */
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
    /** What a user's quit does, to the end. */
    async quit() {
      runtime.application.quit();
      await ended;
    },
    /** For what lies out of a user's reach. */
    shell,
    ended,
  };
}

/** A window as it is whenever somebody looks. */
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
    /** Whether the pointer reaches what lies below. */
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
