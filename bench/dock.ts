import { setTimeout } from 'node:timers/promises';
import type { Page } from 'playwright';
import type { EdgeDock } from '../app/shell/dock/edge-dock';
import type { Desktop } from '../app/shell/runtime/startDesktop';
import { openDesktop } from './openDesktop';
import { FRAME_MS, getTime } from './paint';
import type { Row } from './rows';
import { countFrames } from './scrolling';

const RUNS = 11;
const REST_MS = 8000;
/** The dock must ask for the pointer's position again and again, since no system reports it. */
const LOOK_EVERY_MS = 40;
/** How long the pointer must rest on an icon until its module opens. */
const PREVIEW_MS = 240;
const MOST_PRESSES = 6;

/** What the resting dock costs, and how smoothly it moves. */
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
  // A press expires after a while, and the timer's page may still be loading, so it is repeated.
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
  // The tests' clock has jumped ahead, and every page reacts to that first.
  await setTimeout(2000);
  const sprung = await countFrames(island.page, () => openAndClose(edgeDock, 500));
  const smooth = { unit: 'frames', floor: still, goal: 59 } as const;
  rows.push({ ...smooth, what: 'the rail opens and closes', measured: moved });
  rows.push({ ...smooth, what: 'the island grows and shrinks', measured: sprung });
  await desktop.quit();
  return rows;
}

/**
 * What the dock costs the processor at rest, compared with a bare timer at the same interval. Both
 * run by the tests' clock, which itself costs more than the one that users have.
 */
async function measureRest({ shell, windows }: Desktop, edgeDock: EdgeDock): Promise<Row[]> {
  // Stopped, since it reads all records twice a minute, whether there is a dock or not.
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
    const stop = shell.runtime.clock.every(LOOK_EVERY_MS, () => {});
    const floor = (await measureLoad()) - without;
    stop();
    edgeDock.setEnabled(true);
    // Some seconds later, the dock's pages clean up their memory.
    await setTimeout(10_000);
    moves = 0;
    const measured = (await measureLoad()) - without;
    rows.push(
      { what: 'a resting dock', measured, floor, goal: floor + 0.2, unit: '%' },
      { what: 'its windows moved meanwhile', measured: moves, goal: 0, unit: '' },
    );
  }
  return rows;
}

/** Returns a function that reads for how many seconds the shell and these pages have worked. */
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

/** From the pointer's arrival on an icon until its module is drawn, if it was open before. */
async function openModules({ windows }: Desktop, edgeDock: EdgeDock, rail: Page): Promise<Row[]> {
  const panel = windows().find(({ address }) => address.includes('surface=panel'))?.page;
  if (!panel) throw new Error('The dock has made no panel');
  let shown = 0;
  const stop = edgeDock.find('panel')?.on('show', () => {
    shown = getTime();
  });
  // Keeps the rail open.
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

/** Opens and closes the rail for a while, with a pause of so many milliseconds after each step. */
async function openAndClose(edgeDock: EdgeDock, milliseconds: number) {
  for (let passed = 0; passed < 5000; passed += 2 * milliseconds) {
    edgeDock.action({ action: 'enter', surface: 'rail' });
    await setTimeout(milliseconds);
    edgeDock.action({ action: 'collapse' });
    await setTimeout(milliseconds);
  }
}
