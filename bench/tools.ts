import { type CDPSession, chromium } from 'playwright';
import { BROWSER } from '../tests/browser';
import { isLoaded } from '../tests/page/isLoaded';
import type { Row } from './rows';

const DAY = 86_400_000;
/** One breath of the orb, which moves during half of that time. */
const ROUND_MS = 16_000;

/** Large enough to show all cards of the dashboard. */
const WINDOW = '--window-size=1280,1900';
/** Options of Playwright that keep hidden pages from being slowed down as they are for users. */
const UNLIKE_USERS = [
  '--disable-background-timer-throttling',
  '--disable-backgrounding-occluded-windows',
  '--disable-renderer-backgrounding',
];

/** How much of a processor core the tools need that run for hours, in per cent. */
export async function runningTools(
  origin: string,
  records: Record<string, unknown>,
): Promise<Row[]> {
  const args = [...(BROWSER.args ?? []), WINDOW];
  const browser = await chromium.launch({ ...BROWSER, args, ignoreDefaultArgs: UNLIKE_USERS });
  const client = await browser.newBrowserCDPSession();
  const page = await openTab(client, `${origin}/icon48.png`);
  try {
    const cycle = { startDate: new Date(Date.now() - 9 * DAY).toISOString().slice(0, 10) };
    await page.run(store, { ...records, 'nefo-cycle': cycle });
    await page.show(origin);
    const rest = await measureLoad(client, page);

    // Starting the timer by its button would switch to zen mode, which hides the other tools.
    await page.run(store, startedTimer(Date.now()));
    await page.show(origin);
    await page.press('[data-dashboard-card=breath] button');
    const work = await measureLoad(client, page);

    await openTab(client, 'about:blank');
    if (!(await page.run(() => document.hidden))) throw new Error('The page is still in sight.');
    const hidden = await measureLoad(client, page);
    return [
      {
        what: 'timer, radar and orb at work',
        measured: work.page,
        floor: rest.page,
        goal: rest.page + 3,
        unit: '%',
      },
      // With a graphics chip, hardly any of this work is done by the processor.
      {
        what: 'drawn without a graphics chip',
        measured: work.drawing,
        floor: rest.drawing,
        unit: '%',
      },
      { what: 'the same out of sight', measured: hidden.page, goal: 0.5, unit: '%' },
    ];
  } finally {
    await browser.close();
  }
}

type Tab = Awaited<ReturnType<typeof openTab>>;

async function measureLoad(client: CDPSession, page: Tab) {
  const readSeconds = async () => {
    const { processInfo } = await client.send('SystemInfo.getProcessInfo');
    const { metrics } = await page.send('Performance.getMetrics');
    return {
      page: metrics.find(({ name }: { name: string }) => name === 'ProcessTime').value,
      drawing: processInfo.find(({ type }) => type === 'GPU')?.cpuTime ?? 0,
    };
  };
  // Waits until sounds and memory from the start have settled.
  await page.send('HeapProfiler.collectGarbage');
  await wait(10_000);
  const [start, before] = [performance.now(), await readSeconds()];
  await wait(ROUND_MS);
  const after = await readSeconds();
  const share = (seconds: number) => (seconds * 100_000) / (performance.now() - start);
  return { page: share(after.page - before.page), drawing: share(after.drawing - before.drawing) };
}

/** Opened without Playwright, whose own pages always count as visible. */
async function openTab(client: CDPSession, url: string) {
  const { targetId } = await client.send('Target.createTarget', { url });
  const { sessionId } = await client.send('Target.attachToTarget', { targetId });
  let lastId = 0;

  // biome-ignore lint/suspicious/noExplicitAny: each method has an answer of its own.
  const send = (method: string, params = {}): Promise<any> => {
    const id = ++lastId;
    const answer = new Promise((resolve) => {
      client.on('Target.receivedMessageFromTarget', function receive(event) {
        const message = JSON.parse(event.message);
        if (event.sessionId !== sessionId || message.id !== id) return;
        client.off('Target.receivedMessageFromTarget', receive);
        resolve(message.result);
      });
    });
    const message = JSON.stringify({ id, method, params });
    void client.send('Target.sendMessageToTarget', { sessionId, message });
    return answer;
  };

  const run = async <Argument, Value>(
    act: (argument: Argument) => Value,
    argument?: Argument,
  ): Promise<Value> => {
    const expression = `(${act})(${JSON.stringify(argument)})`;
    const { result } = await send('Runtime.evaluate', { expression, returnByValue: true });
    return result.value;
  };

  await send('Performance.enable');
  return {
    send,
    run,
    async show(url: string) {
      await send('Page.navigate', { url });
      do await wait(1000);
      while (!(await run(isLoaded)));
    },
    async press(selector: string) {
      const at = await run((selector) => {
        const box = document.querySelector(selector)?.getBoundingClientRect();
        return box && { x: box.x + box.width / 2, y: box.y + box.height / 2 };
      }, selector);
      for (const type of ['mousePressed', 'mouseReleased']) {
        await send('Input.dispatchMouseEvent', { type, ...at, button: 'left', clickCount: 1 });
      }
    },
  };
}

function store(records: Record<string, unknown>) {
  for (const [key, value] of Object.entries(records)) {
    localStorage.setItem(key, JSON.stringify(value));
  }
}

function startedTimer(now: number) {
  return {
    'nefo-timer-session': { kind: 'duration', deadline: null, elapsedMs: 0, runningSince: now },
    'nefo-timer-endtime': now + 1_500_000,
    'nefo-timer-active': true,
  };
}

const wait = (time: number) => new Promise((resolve) => setTimeout(resolve, time));
