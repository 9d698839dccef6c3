import { setTimeout } from 'node:timers/promises';
import type { CDPSession, Frame, Page } from 'playwright';
import { createPageEvents } from '../createPageEvents';
import type { ShellPage } from '../desktopRuntime';
import { waitForFirst } from '../waitForFirst';
import type { Browser } from './chromiumBrowser';
import { letPass } from './letPass';
import { findWindow, placeWindow, type RealPlace, sizePage } from './realWindow';

type PageWindow = {
  id: number;
  getPlace: () => RealPlace;
  /** How far the clock was moved on, in milliseconds. */
  getAhead: () => number;
  onReady: () => void;
  onTitle: (title: string) => void;
  /** Called after the user has moved the window on the screen, put it away or brought it back. */
  onMovedByUser: (place: RealPlace) => void;
  /** Answers whether the window closes. If a listener has cancelled that, a new page is opened for it. */
  onClosedByUser: () => boolean;
};
type Opened = {
  page: Page;
  session: CDPSession;
  /** The script that runs before the page's own scripts. */
  script?: { text: string; identifier: string };
};

/** A page in the browser. The shell can use it before the browser has opened it. */
export function createChromiumPage(browser: Browser, owner: PageWindow) {
  const events = createPageEvents();
  let opened: Opened | undefined;
  let opening = open();
  let address = '';
  let isLoading = false;
  /** True while the shell itself loads an address, for which the page needs no permission. */
  let isSent = false;
  let isClosed = false;

  const shellPage: ShellPage = {
    id: owner.id,
    getAddress: () => opened?.page.url() ?? '',
    isLoading: () => isLoading,
    async load(next) {
      address = next;
      await go((page) => page.goto(next));
    },
    reload: () => void go((page) => page.goto(address)),
    run: (script) => browser.track(run(script)),
    send: (channel, payload) =>
      tell(({ page }) =>
        page.evaluate(([channel, payload]) => window.tavrinHost?.push(channel, payload), [
          channel,
          payload,
        ] as const),
      ),
    focus: () => tell(({ page }) => page.bringToFront()),
    openDeveloperTools: () => {},
    embeds: () =>
      (opened?.page.mainFrame().childFrames() ?? []).map((embed) =>
        listWithin(embed).map((frame) => ({
          handle: frame,
          getAddress: () => frame.url(),
          run: (script) => browser.track(frame.evaluate(script)),
        })),
      ),
    ...events.subscriptions,
  };

  async function run(script: string): Promise<unknown> {
    const { session } = await opening;
    const { result, exceptionDetails: fault } = await session.send('Runtime.evaluate', {
      expression: script,
      awaitPromise: true,
      returnByValue: true,
    });
    if (fault) throw new Error(readMessage(fault.exception?.description ?? fault.text));
    return result.value;
  }

  async function open(): Promise<Opened> {
    const page = await browser.openPage(owner.id);
    const session = await page.context().newCDPSession(page);
    const own: Opened = { page, session };
    await Promise.all([
      session.send('Page.enable'),
      session.send('Fetch.enable', {
        patterns: [{ urlPattern: '*', resourceType: 'Document' }, ...getChangedRequests()],
      }),
      keepPlace(own),
    ]);
    page.on('popup', (popup) => {
      if (!browser.isOpening()) void popup.close();
    });
    session.on('Page.windowOpen', ({ url }) => {
      if (!browser.isOpening()) events.emit('openWindow', url);
    });
    const { targetInfo } = await session.send('Target.getTargetInfo');
    session.on('Fetch.requestPaused', (paused) => {
      const { requestId, request, resourceType, frameId } = paused;
      const isOwn = resourceType === 'Document' && frameId === targetInfo.targetId;
      const isAllowed = !isOwn || isSent || events.mayNavigate(request.url);
      if (isOwn && isAllowed) {
        isLoading = true;
        events.emit('leave');
      }
      const answer = isAllowed
        ? letPass(session, browser.rules, paused)
        : session.send('Fetch.failRequest', { requestId, errorReason: 'Aborted' });
      answer.catch(() => {});
    });
    page.on('framenavigated', (frame) => {
      if (frame !== page.mainFrame()) void watchEmbedded(frame);
    });
    page.once('domcontentloaded', () => owner.onReady());
    page.on('load', () => void hearLoad(page));
    page.on('requestfailed', (request) => {
      const isOwn = request.isNavigationRequest() && request.frame() === page.mainFrame();
      if (!isOwn || request.failure()?.errorText === 'net::ERR_ABORTED') return;
      isLoading = false;
      events.emit('failure');
    });
    page.on('close', () => hearClose(page));
    page.on('crash', () => {
      // A crashed page can't load anything again, so the window gets a new one.
      opened = undefined;
      opening = open();
      void page.close();
      events.emit('crash');
    });
    if (!browser.isHeadless) followUser(own);
    opened = own;
    return own;
  }

  /**
   * Pages of other sites run in processes of their own, where their requests have to be caught
   * separately.
   */
  async function watchEmbedded(frame: Frame) {
    const patterns = getChangedRequests();
    if (!patterns.length) return;
    try {
      const session = await frame.page().context().newCDPSession(frame);
      session.on('Fetch.requestPaused', (paused) => {
        letPass(session, browser.rules, paused).catch(() => {});
      });
      await session.send('Fetch.enable', { patterns });
    } catch {
      // The frame shows no page of another site, or is gone already.
    }
  }

  const getChangedRequests = () =>
    browser.rules.getPatterns().map((urlPattern) => ({ urlPattern }));

  async function hearLoad(page: Page) {
    if (page.url().startsWith('chrome-error:')) return;
    owner.onTitle(await page.title());
    isLoading = false;
    events.emit('load');
  }

  function hearClose(page: Page) {
    if (page !== opened?.page) return;
    opened = undefined;
    if (isClosed || owner.onClosedByUser()) return;
    opening = open();
    void shellPage.load(address);
  }

  async function go(navigate: (page: Page) => Promise<unknown>) {
    isLoading = true;
    void browser.track(waitForLoad());
    try {
      const { page } = await opening;
      isSent = true;
      await navigate(page);
    } catch {
      // Whoever needs to know listens for the failure. The page may also have closed, since the
      // application quits.
    }
    isSent = false;
  }

  /** Settles when the page has loaded, or could not be loaded. */
  const waitForLoad = () =>
    waitForFirst<void>((settle) => [events.on('load', settle), events.on('failure', settle)]);

  /** Does something with the page, unless it has gone by then. */
  function tell(say: (opened: Opened) => Promise<unknown>) {
    opening.then(say).catch(() => {});
  }

  let placing: Promise<unknown> = Promise.resolve();

  /** Gives the real page and its window the state that the window's record has. */
  async function keepPlace(opened: Opened) {
    const { page, session, script } = opened;
    const place = owner.getPlace();
    const state = { isHidden: place.state === 'minimized', ahead: owner.getAhead() };
    const text = await browser.writePageScript(state);
    if (text !== script?.text) {
      const added = await session.send('Page.addScriptToEvaluateOnNewDocument', { source: text });
      opened.script = { text, ...added };
      if (script) await session.send('Page.removeScriptToEvaluateOnNewDocument', script);
      await page.evaluate((state) => window.tavrinHost?.setState(state), state);
    }
    await (browser.isHeadless ? sizePage(session, place.bounds) : placeWindow(session, place));
  }

  /** The browser doesn't report when its windows move, so this looks twice a second. */
  function followUser({ page, session }: Opened) {
    let last = '';
    const timer = setInterval(() => {
      placing = placing
        .then(() => findWindow(session))
        .then((place) => {
          const isMoved = last !== '' && last !== JSON.stringify(place);
          last = JSON.stringify(place);
          if (isMoved) owner.onMovedByUser(place);
        })
        .catch(() => {});
    }, FOLLOW_EVERY_MS);
    page.once('close', () => clearInterval(timer));
  }

  return {
    shellPage,
    getBrowserPage: () => opened?.page,
    update: () => {
      placing = placing
        .then(() => opening)
        .then(keepPlace)
        .catch(() => {});
    },
    async close() {
      const { page } = await opening;
      isClosed = true;
      // A closing page loses what it has not handed to page storage yet. The browser answers this
      // question only after that. A page that hangs never answers.
      const isStored = shellPage.run(`sessionStorage.getItem('')`);
      await Promise.race([isStored, setTimeout(LONGEST_ANSWER_MS)]).catch(() => {});
      await page.close();
    },
  };
}

const listWithin = (frame: Frame): Frame[] => [frame, ...frame.childFrames().flatMap(listWithin)];

const LONGEST_ANSWER_MS = 1000;
const FOLLOW_EVERY_MS = 500;

/** Reads the message out of an error's description, which also holds the stack. */
const readMessage = (description: string) =>
  (description.split('\n')[0] ?? '').replace(/^(Uncaught )?(\w*Error: )?/, '');
