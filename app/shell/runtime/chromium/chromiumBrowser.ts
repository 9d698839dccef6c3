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
  /** Holds page storage. */
  folder: string;
  /** Any file that runs no script: page storage is filled from there. */
  quietFile: string;
  records: Record<string, unknown>;
  platform: 'darwin' | 'win32';
  locale: string;
  isDark: boolean;
  isHeadless: boolean;
  isOnline: boolean;
  rules: ReturnType<typeof createRequestRules>;
  /** Answers what a page asks the shell. */
  answer: (sender: Sender, channel: string, payload: unknown[]) => unknown;
};
export type Browser = ReturnType<typeof createBrowser>;

/** The browser, started with the first window and again when all of its windows were closed. */
export function createBrowser(options: BrowserOptions) {
  const pageScript = bundlePageScript();
  let context: Promise<BrowserContext> | undefined;
  let { isDark } = options;
  let isUsed = false;
  const owners = new WeakMap<Page, number>();
  /** What pages are doing for the shell. */
  const tasks = new Set<Promise<unknown>>();
  /** Pages open one after the other, or one window would take the other's. */
  let opening: Promise<unknown> = Promise.resolve();

  /** An icon that runs no script: a window's first page, from which page storage can be filled. */
  const quietPage = pathToFileURL(options.quietFile).href;
  let isOpening = false;

  const getColors = () => ({ colorScheme: isDark ? ('dark' as const) : ('light' as const) });

  async function start(): Promise<BrowserContext> {
    await waitForFormerRun(options.folder, 'chrom');
    const started = await chromium.launchPersistentContext(join(options.folder, 'pages'), {
      executablePath: findChromium(),
      headless: options.isHeadless,
      viewport: null,
      // The browser ends with the application, which has something to store before.
      handleSIGINT: false,
      handleSIGTERM: false,
      handleSIGHUP: false,
      // Cards show other people's pages. Only the administrator can't have a sandbox around them.
      chromiumSandbox: !options.isHeadless && process.getuid?.() !== 0,
      ignoreDefaultArgs: ['--enable-automation'],
      locale: options.locale,
      ...getColors(),
      args: [
        '--allow-file-access-from-files',
        '--autoplay-policy=no-user-gesture-required',
        `--${STORE_SOON}`,
        // Without tabs and address, and without words about who has started it.
        ...(options.isHeadless ? [] : [`--app=${quietPage}`, '--test-type']),
        ...(options.isOnline ? [] : [OFFLINE]),
      ],
    });
    started.on('close', () => {
      context = undefined;
      isUsed = false;
    });
    noteRun(options.folder, await findStorageProcesses(started));
    await started.exposeBinding(
      'tavrinInvoke',
      ({ page, frame }, channel: string, ...payload: unknown[]) => {
        const pageId = owners.get(page) ?? 0;
        const isTopFrame = frame === page.mainFrame();
        return options.answer({ pageId, address: frame.url(), isTopFrame }, channel, payload);
      },
    );
    return started;
  }

  async function findBrowser(): Promise<BrowserContext> {
    context ??= start();
    const browser = await context;
    if (options.isHeadless || browser.pages().length) return browser;
    // Most browsers end with their last window.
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
    // Only at its very first start would a page load twice.
    const records = Object.entries({ [STORAGE_MARK]: 1, ...options.records });
    options.records = {};
    await page.goto(quietPage);
    const session = await browser.newCDPSession(page);
    const storageId = { securityOrigin: 'file://', isLocalStorage: true };
    for (const [key, value] of records) {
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
    /** Whether a new window is the shell's own, and none that a page wants. */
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
    /** Runs in a page before its own scripts. */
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
    /** Waits until no page has anything left to do for the shell. One that hangs never ends. */
    async settle() {
      const late = setTimeout(LONGEST_TASK_MS, 'late', { ref: false });
      do {
        if ((await Promise.race([Promise.allSettled(tasks), late])) === 'late') tasks.clear();
        // An answer may lead to the next question.
        await setImmediate();
      } while (tasks.size);
    },
    close: async () => (await context)?.close(),
  };
}

/** One locks the files, the other writes them. */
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

/** As pages know them. */
const PLATFORMS = { darwin: 'MacIntel', win32: 'Win32' };

/** Nothing that a test does leaves this machine. */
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
