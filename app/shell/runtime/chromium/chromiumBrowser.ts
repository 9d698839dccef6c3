import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { type BrowserContext, chromium, type Page } from 'playwright';
import { build } from 'vite';
import { findChromium } from '../../../../scripts/setup.mjs';
import type { Sender } from '../desktopRuntime';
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
  /** Pages open one after the other, or one window would take the other's. */
  let opening: Promise<unknown> = Promise.resolve();

  const getColors = () => ({ colorScheme: isDark ? ('dark' as const) : ('light' as const) });

  async function start(): Promise<BrowserContext> {
    const started = await chromium.launchPersistentContext(join(options.folder, 'pages'), {
      executablePath: findChromium(),
      headless: options.isHeadless,
      viewport: null,
      locale: options.locale,
      ...getColors(),
      args: [
        '--allow-file-access-from-files',
        '--autoplay-policy=no-user-gesture-required',
        ...(options.isOnline ? [] : [OFFLINE]),
      ],
    });
    started.on('close', () => {
      context = undefined;
      isUsed = false;
    });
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

  async function openPage(): Promise<Page> {
    context ??= start();
    const browser = await context;
    const [first] = browser.pages();
    if (!isUsed && first) {
      isUsed = true;
      await storeRecords(browser, first);
      return first;
    }
    const session = await browser.browser()?.newBrowserCDPSession();
    const [page] = await Promise.all([
      browser.waitForEvent('page'),
      session?.send('Target.createTarget', { url: 'about:blank', newWindow: true }),
    ]);
    await session?.detach();
    return page;
  }

  async function storeRecords(browser: BrowserContext, page: Page) {
    const records = Object.entries(options.records);
    options.records = {};
    if (!records.length) return;
    await page.goto(pathToFileURL(options.quietFile).href);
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
    close: async () => (await context)?.close(),
  };
}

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
