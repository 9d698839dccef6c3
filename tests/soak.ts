import type { Browser } from 'playwright';
import { build, type InlineConfig, preview } from 'vite';
import { collide, launchProcesses, type Scenario } from './collisions';
import { crash } from './crashes';
import { playSeeds, soakSync } from './sync/soakSync';
import { playStories } from './words/playStories';
import { pressControls } from './words/pressControls';

/** Each scenario gets this share of all writes. */
const SCENARIOS: [name: string, share: number, scenario: Scenario][] = [
  ['single writes', 0.03, { size: 20, writes: 1, pause: 0 }],
  ['single writes, 2,000 tasks', 0.03, { size: 2000, writes: 1, pause: 0 }],
  ['bursts', 0.2, { size: 20, writes: 12, pause: 250 }],
  ['fast bursts', 0.2, { size: 20, writes: 12, pause: 30 }],
  ['bursts, 2,000 tasks', 0.14, { size: 2000, writes: 12, pause: 250 }],
  ['bursts before a reload', 0.2, { size: 20, writes: 12, pause: 60, leaves: 'reloads' }],
  ['bursts before a window closes', 0.2, { size: 20, writes: 12, pause: 60, leaves: 'closes' }],
];
const WINDOWS = 3;

/**
 * Makes random changes, as many as asked, and checks that none is lost: `windows 20000`, `sync 100000` or
 * `words 200`, which are stories of somebody who writes. `seeds 7 1` repeats the run of `sync` with seed 7,
 * and `words-seed 7` the story with seed 7.
 *
 * `crashes 10` crashes the browser, as a power cut would, and checks what the next start finds.
 *
 * `presses` presses every control in mid-sentence, for each field of the dashboard, and `presses step` for this one.
 */
export default async function soak([what, count, seeds]: string[]) {
  if (what === 'sync') await soakSync(Number(count ?? 100_000));
  else if (what === 'seeds') await playSeeds(Number(count), Number(seeds ?? 1));
  else if (what === 'words') {
    const first = Math.floor(Math.random() * 1e6);
    await openBuild((...build) => playStories(...build, first, Number(count ?? 200)));
  } else if (what === 'words-seed')
    await openBuild((...build) => playStories(...build, Number(count), Number(seeds ?? 1)));
  else if (what === 'crashes')
    await openBuild((_browser, origin) => soakCrashes(origin, Number(count ?? 10)));
  else if (what === 'presses') await openBuild((...build) => pressControls(...build, count));
  else await openBuild((...build) => soakWindows(...build, Number(count ?? 20_000)));
}

/** Serves the built application for tests that open it in a browser. They answer whether nothing was lost. */
async function openBuild(test: (browser: Browser, origin: string) => Promise<boolean>) {
  // The runner of this file sets development mode, which the build would take over.
  process.env.NODE_ENV = 'production';
  const config: InlineConfig = {
    logLevel: 'warn',
    build: { outDir: '../.cache/soak', emptyOutDir: true },
  };
  await build(config);
  const server = await preview(config);
  const browser = await launchProcesses();
  try {
    const origin = new URL(server.resolvedUrls?.local[0] ?? '').origin;
    if (!(await test(browser, origin))) process.exitCode = 1;
  } finally {
    await browser.close();
    await server.close();
  }
}

/** Lets three windows write at the same time and prints what was lost. */
async function soakWindows(browser: Browser, origin: string, wanted: number) {
  const rows = await Promise.all(
    SCENARIOS.map(async ([name, share, scenario]) => {
      const rounds = Math.ceil((wanted * share) / scenario.writes / WINDOWS);
      const { writes, faults } = await collide(browser, origin, scenario, rounds);
      return [name, { writes, faults: faults.join(', ') || 'none' }] as const;
    }),
  );
  console.table(Object.fromEntries(rows));
  return rows.every(([, { faults }]) => faults === 'none');
}

async function soakCrashes(origin: string, count: number) {
  let [behind, faults] = [0, 0];
  for (let index = 0; index < count; index++) {
    const { isBehind, fault } = await crash(origin);
    if (isBehind) behind++;
    if (fault) faults++;
    if (fault) console.log(fault);
  }
  console.log(`${count} crashes, after ${behind} of which the disk was behind: ${faults} faults`);
  return faults === 0;
}
