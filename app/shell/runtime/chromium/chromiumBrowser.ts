import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { setImmediate, setTimeout } from 'node:timers/promises';
import { pathToFileURL } from 'node:url';
import { type BrowserContext, chromium, type Page } from 'playwright';
import { build } from 'vite';
import { findChromium } from '../../../../scripts/setup.mjs';
import { STORAGE_MARK } from '../../storage/storage-mark';
import type { Sender } from '../desktopRuntime';
import { noteRun, STORE_SOON, waitForFormerRun } from '../formerRun';
import type { createRequestRules } from '../requestRules';
import type { PageState } from './pageScript';

export type BrowserOptions = {
  /** The folder in which the browser keeps page storage. */
  folder: string;
  /** Any file that runs no script. Page storage is filled from a page that shows it. */
  quietFile: string;
  records: Record<string, unknown>;
  platform: 'darwin' | 'win32';
  locale: string;
  isDark: boolean;
  isHeadless: boolean;
  isOnline: boolean;
  rules: ReturnType<typeof createRequestRules>;
  /** Answers the requests of pages to the shell. */
  answer: (sender: Sender, channel: string, payload: unknown[]) => unknown;
};
export type Browser = ReturnType<typeof createBrowser>;

/** The browser. It starts with the first window, and again when a window opens after all were closed. */
export function createBrowser(options: BrowserOptions) {
  const pageScript = bundlePageScript();
  let context: Promise<BrowserContext> | undefined;
  let { isDark, records } = options;
  let isUsed = false;
  const owners = new WeakMap<Page, number>();
  /** What pages are still doing for the shell. */
  const tasks = new Set<Promise<unknown>>();
  /** Pages open one after the other, or a window could get the page of another one. */
  let opening: Promise<unknown> = Promise.resolve();

  /** The first page of a window. It runs no script, so page storage can be filled from there. */
  const quietPage = pathToFileURL(options.quietFile).href;
  let isOpening = false;

  const getColors = () => ({ colorScheme: isDark ? ('dark' as const) : ('light' as const) });

  async function start(): Promise<BrowserContext> {
    await waitForFormerRun(options.folder, 'chrom');
    const folder = join(options.folder, 'pages');
    // The mark tells the first page that it has found page storage. Otherwise, it would load a second time.
    if (!existsSync(folder)) records = { [STORAGE_MARK]: 1, ...records };
    const started = await chromium.launchPersistentContext(folder, {
      executablePath: findChromium(),
      headless: options.isHeadless,
      viewport: null,
      // A signal to this process must not end the browser before the application has stored
      // everything.
      handleSIGINT: false,
      handleSIGTERM: false,
      handleSIGHUP: false,
      // Cards show pages of other sites, so the browser needs its sandbox. Only for the user root
      // it can't have one.
      chromiumSandbox: !options.isHeadless && process.getuid?.() !== 0,
      ignoreDefaultArgs: ['--enable-automation'],
      locale: options.locale,
      ...getColors(),
      args: [
        '--allow-file-access-from-files',
        '--autoplay-policy=no-user-gesture-required',
        `--${STORE_SOON}`,
        // `--app` opens a window without tabs and address, and `--test-type` hides warnings about
        // these switches.
        ...(options.isHeadless ? [] : [`--app=${quietPage}`, '--test-type']),
        ...(options.isOnline ? [] : [OFFLINE]),
      ],
    });
    started.on('close', () => {
      context = undefined;
      isUsed = false;
    });
    const processes = findStorageProcesses(started);
    await started.exposeBinding(
      'tavrinInvoke',
      ({ page, frame }, channel: string, ...payload: unknown[]) => {
        const pageId = owners.get(page) ?? 0;
        const isTopFrame = frame === page.mainFrame();
        return options.answer({ pageId, address: frame.url(), isTopFrame }, channel, payload);
      },
    );
    noteRun(options.folder, await processes);
    return started;
  }

  async function findBrowser(): Promise<BrowserContext> {
    context ??= start();
    const browser = await context;
    if (options.isHeadless || browser.pages().length) return browser;
    // Most browsers end with their last window, so this one may be ending now.
    await Promise.race([browser.waitForEvent('close'), setTimeout(LONGEST_END_MS)]);
    context ??= start();
    return context;
  }

  async function openPage(): Promise<Page> {
    const browser = await findBrowser();
    const [first] = browser.pages();
    if (!isUsed && first) {
      isUsed = true;
      await storeRecords(browser, first);
      return first;
    }
    isOpening = true;
    const [page] = await Promise.all([
      browser.waitForEvent('page'),
      options.isHeadless || !first
        ? openTarget(browser)
        : // Such a window has neither tabs nor an address.
          first.evaluate(() => void window.open('about:blank', '', 'popup,noopener')),
    ]);
    isOpening = false;
    return page;
  }

  async function openTarget(browser: BrowserContext) {
    const session = await browser.browser()?.newBrowserCDPSession();
    await session?.send('Target.createTarget', { url: 'about:blank', newWindow: true });
    await session?.detach();
  }

  async function storeRecords(browser: BrowserContext, page: Page) {
    const entries = Object.entries(records);
    records = {};
    if (!entries.length) return;
    await page.goto(quietPage);
    const session = await browser.newCDPSession(page);
    const storageId = { securityOrigin: 'file://', isLocalStorage: true };
    for (const [key, value] of entries) {
      await session.send('DOMStorage.setDOMStorageItem', {
        storageId,
        key,
        value: JSON.stringify(value),
      });
    }
    await session.detach();
  }

  return {
    isHeadless: options.isHeadless,
    /** Whether the shell itself is opening a window. Any other new window was opened by a page. */
    isOpening: () => isOpening,
    rules: options.rules,
    openPage(windowId: number): Promise<Page> {
      const opened = opening.then(async () => {
        const page = await openPage();
        owners.set(page, windowId);
        if (isDark !== options.isDark) await page.emulateMedia(getColors());
        return page;
      });
      opening = opened.catch(() => {});
      return opened;
    },
    /** Builds the script that runs in a page before the page's own scripts. */
    async writePageScript(state: PageState) {
      const settings = JSON.stringify({ platform: PLATFORMS[options.platform], ...state });
      return `(() => { ${await pageScript}; page.installPage(${settings}); })()`;
    },
    async setDark(dark: boolean) {
      isDark = dark;
      const pages = (await context)?.pages() ?? [];
      await Promise.all(pages.map((page) => page.emulateMedia(getColors())));
    },
    track<Answer>(task: Promise<Answer>): Promise<Answer> {
      tasks.add(task);
      const forget = () => void tasks.delete(task);
      task.then(forget, forget);
      return task;
    },
    /**
     * Waits until pages have done everything that the shell asked for. A page that hangs is given
     * up after a while.
     */
    async settle() {
      const late = setTimeout(LONGEST_TASK_MS, 'late', { ref: false });
      do {
        if ((await Promise.race([Promise.allSettled(tasks), late])) === 'late') tasks.clear();
        // An answer may lead to the next request.
        await setImmediate();
      } while (tasks.size);
    },
    close: async () => (await context)?.close(),
  };
}

/** The two processes that use the files of page storage: one locks them, the other writes them. */
async function findStorageProcesses(browser: BrowserContext): Promise<number[]> {
  const session = await browser.browser()?.newBrowserCDPSession();
  const { processInfo = [] } = (await session?.send('SystemInfo.getProcessInfo')) ?? {};
  await session?.detach();
  return processInfo
    .filter(({ type }) => type === 'browser' || type.includes('StorageService'))
    .map(({ id }) => id);
}

const LONGEST_TASK_MS = 5000;
const LONGEST_END_MS = 1000;

/** The names of the platforms as pages read them. */
const PLATFORMS = { darwin: 'MacIntel', win32: 'Win32' };

/** Keeps the pages of a test from reaching other machines. */
const OFFLINE = '--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE localhost, EXCLUDE 127.0.0.1';

async function bundlePageScript(): Promise<string> {
  const entry = new URL('./pageScript.ts', import.meta.url).pathname;
  const built = await build({
    configFile: false,
    logLevel: 'error',
    build: { write: false, minify: false, lib: { entry, formats: ['iife'], name: 'page' } },
  });
  return (built as { output: { code: string }[] }[])[0]?.output[0]?.code ?? '';
}
