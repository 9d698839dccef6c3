import type { BrowserContext, CDPSession, Locator, Page } from 'playwright';
import { isLoaded } from '../tests/page/isLoaded';
import type { Row } from './rows';

/** More often than most users do all of this in an hour. */
const ROUNDS = 20;
/** The browser's own data about a page varies by this much. */
const SWAY = 1.02;

/** Uses the page for an hour, and checks whether it then holds more memory than after a minute. */
export function longUse(profile: BrowserContext): Promise<Row[]> {
  return compareRounds(profile, doEverything, ROUNDS, 'after an hour');
}

export async function compareRounds(
  profile: BrowserContext,
  act: (page: Page, round: number) => Promise<void>,
  rounds: number,
  when: string,
): Promise<Row[]> {
  const page = await profile.newPage();
  const client = await profile.newCDPSession(page);
  await page.goto('/');
  await page.waitForFunction(isLoaded);

  // Code that loads at its first use stays in memory, so counting starts after the second round.
  await act(page, 0);
  await act(page, 1);
  const early = await measurePage(page, client);
  for (let round = 2; round < rounds; round++) await act(page, round);
  const late = await measurePage(page, client);
  await profile.close();
  return early.map(({ what, measured: floor, unit }, index) => ({
    what: `${what} ${when}`,
    measured: late[index]?.measured,
    floor,
    goal: floor * SWAY,
    unit,
  }));
}

/** Deletes everything that it adds, so that the number of records stays the same. */
async function doEverything(page: Page, round: number) {
  const list = page.locator('[data-dashboard-card=brainDump]');
  const calendar = page.locator('[data-dashboard-card=calendar]');
  const timer = page.locator('[data-dashboard-card=timer]');
  const bar = page.getByRole('navigation', { name: 'Tavrin' });
  const settings = page.getByRole('dialog');

  const text = `Thought ${round}`;
  const task = list.getByRole('listitem').filter({ hasText: text }).last();
  await list.locator('[data-board-mention=input]').fill(text);
  await page.keyboard.press('Enter');
  await task.getByText(text).dispatchEvent('click');
  await task.getByText(text).dispatchEvent('click');
  await page.keyboard.type('!');
  await page.keyboard.press('Enter');
  await page.keyboard.press('Escape');
  await task.getByRole('checkbox').dispatchEvent('click');
  await press(task, 'Delete');

  await press(list.getByRole('listitem').first(), 'Delete');
  await page.keyboard.press('Control+z');

  await press(list, 'View Archive');
  await press(list, 'Cancelled');
  await press(task, 'More');
  await page.getByRole('menuitem', { name: 'Delete Permanently' }).dispatchEvent('click');
  await press(list, 'Close');

  await press(calendar, 'Next month');
  await press(calendar, 'Previous month');
  for (const module of [list, calendar]) {
    await module.locator('.module-title-toggle').dispatchEvent('click');
    await page.keyboard.press('Escape');
  }

  await press(bar, 'Zen Mode');
  await page.keyboard.press('Escape');
  await press(timer, 'Start Focus');
  await press(timer, 'Reset');

  await press(bar, 'Help');
  if (round % 10 === 0) {
    for (const [from, to] of [
      ['Light', 'Dark'],
      ['Dark', 'Light'],
      ['EN', '中文'],
      ['中文', 'EN'],
    ] as const) {
      await press(settings, from);
      await press(settings, to);
    }
  }
  await press(settings, 'Close');
}

function press(place: Locator, name: string) {
  return place.getByRole('button', { name, exact: true }).last().dispatchEvent('click');
}

async function measurePage(page: Page, client: CDPSession) {
  // The last dialog must have faded out.
  await page.waitForTimeout(1000);
  const memory = await measureMemory(client);
  const { nodes, jsEventListeners } = await client.send('Memory.getDOMCounters');
  return [
    { what: 'memory', measured: memory / 1000, unit: 'kB' },
    { what: 'elements', measured: nodes, unit: '' },
    { what: 'listeners', measured: jsEventListeners, unit: '' },
    { what: 'frames', measured: page.frames().length, unit: '' },
  ] as const;
}

/** Leaves out compiled code, since the browser goes on compiling as long as it seems useful. */
async function measureMemory(client: CDPSession): Promise<number> {
  let text = '';
  const listen = ({ chunk }: { chunk: string }) => {
    text += chunk;
  };
  client.on('HeapProfiler.addHeapSnapshotChunk', listen);
  await client.send('HeapProfiler.takeHeapSnapshot', { reportProgress: false });
  client.off('HeapProfiler.addHeapSnapshotChunk', listen);

  const { snapshot, nodes } = JSON.parse(text);
  const { node_fields: fields, node_types: types } = snapshot.meta;
  const [type, size] = [fields.indexOf('type'), fields.indexOf('self_size')];
  const code = types[type].indexOf('code');
  let sum = 0;
  for (let node = 0; node < nodes.length; node += fields.length) {
    if (nodes[node + type] !== code) sum += nodes[node + size];
  }
  return sum;
}
