import { setTimeout } from 'node:timers/promises';
import type { Page } from 'playwright';
import type { EdgeDock } from '../app/shell/dock/edge-dock';
import type { Desktop } from '../app/shell/runtime/startDesktop';
import { openDesktop } from './openDesktop';
import { getTime } from './paint';
import type { Row } from './rows';
import { countFrames } from './scrolling';

const RUNS = 11;
const REST_MS = 8000;
/** The dock has to ask for the pointer: no system tells where it is. */
const LOOK_EVERY_MS = 40;
const FRAME_MS = 1000 / 60;
/** How long the pointer rests on an icon before its module opens. */
const PREVIEW_MS = 240;
const MOST_PRESSES = 6;

/** What the dock at the edge of the screen takes all day, and how it moves when it is wanted. */
export async function dock(records: Record<string, unknown>): Promise<Row[]> {
  const { desktop } = await openDesktop(records);
  await desktop.chooseInTray('Sidebar');
  const rail = await desktop.window('surface=rail');
  await desktop.pass(5000);
  const { edgeDock } = desktop.shell;
  if (!edgeDock) throw new Error('There is no dock');

  const rows = await measureRest(desktop, edgeDock);
  rows.push(...(await openModules(desktop, edgeDock, rail.page)));

  const running = rail.page.getByRole('button', { name: /^Focus Timer .* Pause$/ });
  // A press counts only for so long, and the timer's page may still be loading its records.
  for (let press = 0; !(await running.isVisible()); press++) {
    if (press === MOST_PRESSES) throw new Error('The timer in the dock does not start');
    edgeDock.action({ action: 'focus-toggle' });
    await running.waitFor({ timeout: 10_000 }).catch(() => {});
  }
  await setTimeout(2000);
  const still = await countFrames(rail.page, () => setTimeout(2000));
  const moved = await countFrames(rail.page, () => openAndClose(edgeDock, 200));
  await desktop.chooseInTray('Dynamic Island');
  const island = await desktop.window('surface=panel');
  await desktop.pass(5000);
  // Every page has another time now, and works that in.
  await setTimeout(2000);
  const sprung = await countFrames(island.page, () => openAndClose(edgeDock, 500));
  const smooth = { unit: 'frames', floor: still, goal: 59 } as const;
  rows.push({ ...smooth, what: 'the rail opens and closes', measured: moved });
  rows.push({ ...smooth, what: 'the island grows and shrinks', measured: sprung });
  await desktop.quit();
  return rows;
}

/** What shell and dock pages take more than without the dock, beside a timer that only looks as often. */
async function measureRest({ shell, windows }: Desktop, edgeDock: EdgeDock): Promise<Row[]> {
  // It reads all records twice a minute, with the dock and without.
  shell.tavrinDataSnapshotTimer?.();
  const pages = windows().filter(({ address }) => address.includes('surface='));
  const readSeconds = await watchProcessors(pages.map(({ page }) => page));
  const measureLoad = async () => {
    await setTimeout(1000);
    const [start, before] = [performance.now(), await readSeconds()];
    await setTimeout(REST_MS);
    return (((await readSeconds()) - before) * 100_000) / (performance.now() - start);
  };
  let moves = 0;
  for (const surface of ['rail', 'panel'] as const) {
    for (const event of ['move', 'resize'] as const) {
      edgeDock.find(surface)?.on(event, () => moves++);
    }
  }

  const rows: Row[] = [];
  for (let run = 0; run < 3; run++) {
    edgeDock.setEnabled(false);
    const without = await measureLoad();
    const timer = setInterval(() => {}, LOOK_EVERY_MS);
    const floor = (await measureLoad()) - without;
    clearInterval(timer);
    edgeDock.setEnabled(true);
    await setTimeout(1000);
    moves = 0;
    const measured = (await measureLoad()) - without;
    rows.push(
      { what: 'a resting dock', measured, floor, goal: 0.5, unit: '%' },
      { what: 'its windows moved meanwhile', measured: moves, goal: 0, unit: '' },
    );
  }
  return rows;
}

/** Answers what reads the seconds that the shell and these pages have worked. */
async function watchProcessors(pages: readonly Page[]) {
  const clients = await Promise.all(pages.map((page) => page.context().newCDPSession(page)));
  for (const client of clients) await client.send('Performance.enable');
  return async () => {
    const { user, system } = process.cpuUsage();
    const answers = await Promise.all(
      clients.map((client) => client.send('Performance.getMetrics')),
    );
    const seconds = answers.map(
      ({ metrics }) => metrics.find(({ name }) => name === 'ProcessTime')?.value ?? 0,
    );
    return seconds.reduce((sum, value) => sum + value, (user + system) / 1_000_000);
  };
}

/** From the moment in which the pointer reaches its icon until it is drawn, once it has been open before. */
async function openModules({ windows }: Desktop, edgeDock: EdgeDock, rail: Page): Promise<Row[]> {
  const panel = windows().find(({ address }) => address.includes('surface=panel'))?.page;
  if (!panel) throw new Error('The dock has made no panel');
  let shown = 0;
  const stop = edgeDock.find('panel')?.on('show', () => {
    shown = getTime();
  });
  // So that its icons stay.
  edgeDock.action({ action: 'pin' });
  edgeDock.action({ action: 'enter', surface: 'rail' });
  await rail.locator('.edge-tool').first().hover();
  const rows: Row[] = [];
  for (let run = -2; run < RUNS; run++) {
    const module = run % 2 ? 'calendar' : 'notes';
    edgeDock.action({ action: 'collapse' });
    await setTimeout(500);
    const drawn = await panel.evaluateHandle(watchModule, module);
    const entered = await rail.evaluateHandle(watchPointer, module);
    await rail.locator(`[data-module=${module}]`).hover();
    const end = Math.max(await drawn.evaluate(({ time }) => time), shown);
    const measured = end - (await entered.evaluate(({ time }) => time));
    const goal = PREVIEW_MS + 2 * FRAME_MS;
    if (run >= 0) rows.push({ what: 'a module opens below the pointer', measured, goal });
    await rail.locator('.edge-tool').first().hover();
  }
  stop?.();
  edgeDock.action({ action: 'pin' });
  return rows;
}

function watchModule(module: string) {
  const time = new Promise<number>((resolve) => {
    const look = () => {
      const section = document.querySelector(`.edge-panel-phase-open [data-module=${module}]`);
      if (section?.getAttribute('data-phase') === 'current') {
        resolve(performance.timeOrigin + performance.now());
      } else requestAnimationFrame(look);
    };
    look();
  });
  return { time };
}

function watchPointer(module: string) {
  const button = document.querySelector(`[data-module=${module}]`);
  const time = new Promise<number>((resolve) => {
    const hear = () => resolve(performance.timeOrigin + performance.now());
    button?.addEventListener('pointerenter', hear, { once: true });
  });
  return { time };
}

/** Again and again, in each direction for so many milliseconds. */
async function openAndClose(edgeDock: EdgeDock, milliseconds: number) {
  for (let passed = 0; passed < 5000; passed += 2 * milliseconds) {
    edgeDock.action({ action: 'enter', surface: 'rail' });
    await setTimeout(milliseconds);
    edgeDock.action({ action: 'collapse' });
    await setTimeout(milliseconds);
  }
}
