import { mkdir, writeFile } from 'node:fs/promises';
import { installBrowsers } from '../../scripts/setup.mjs';
import { startFirefox } from './firefox';
import { openPage, type Page } from './page';
import { SCENARIOS } from './scenarios';
import { serve } from './serve';
import { startWebKit } from './webkit';
import type { Wire } from './wire';

const HELP = `Tries the built application in Firefox and in WebKit, Safari's engine.

  npm run browsers                       everything in both
  npm run browsers firefox               in one of them
  npm run browsers webkit chip           only the scenarios whose name holds that word

The scenarios:`;

const START: Record<string, (program: string) => Promise<Wire>> = {
  firefox: startFirefox,
  webkit: startWebKit,
};

export default async function tryBrowsers(words: string[]) {
  const names = Object.keys(SCENARIOS);
  if (words.some((word) => /help/.test(word))) {
    console.log([HELP, ...names.map((name) => `  ${name}`)].join('\n'));
    return;
  }
  const browsers = Object.keys(START);
  const chosen = browsers.filter((browser) => words.includes(browser));
  const rest = words.filter((word) => !browsers.includes(word)).join(' ');
  const programs = installBrowsers(chosen.length ? chosen : browsers);
  const server = await serve();
  let [passed, failed] = [0, 0];

  for (const { name: browser, program } of programs) {
    const wire = (await START[browser]?.(program)) as Wire;
    for (const name of names.filter((name) => name.includes(rest))) {
      const fault = await tryScenario(name);
      if (fault) failed++;
      else passed++;
      console.log(`${fault ? '✗' : '✓'} ${browser}: ${name}${fault && `\n  ${fault}`}`);
    }
    await wire.quit();

    async function tryScenario(name: string): Promise<string> {
      const pages: Page[] = [];
      const openWindow = async (path: string) => {
        const page = openPage(wire, await wire.open(server.origin + path));
        pages.push(page);
        return page;
      };
      server.faults.length = 0;
      try {
        const still = await openWindow('/icon48.png');
        await SCENARIOS[name]?.({
          openWindow,
          async store(records) {
            await still.read((records) => {
              for (const [key, value] of Object.entries(records)) {
                localStorage.setItem(key, JSON.stringify(value));
              }
            }, records);
          },
        });
        return server.faults.join('\n  ');
      } catch (error) {
        const folder = '.cache/look';
        await mkdir(folder, { recursive: true });
        const file = `${folder}/${browser}-${name.replace(/\W+/g, '-')}.png`;
        const picture = await pages.at(-1)?.takePicture();
        if (picture) await writeFile(file, picture, 'base64');
        return [error instanceof Error ? error.message : error, ...server.faults, file].join(
          '\n  ',
        );
      } finally {
        await pages[0]?.read(() => localStorage.clear());
        for (const page of pages) await page.close();
      }
    }
  }
  await server.close();
  console.log(`\n${passed} passed, ${failed} failed`);
  if (failed || !passed) process.exitCode = 1;
}
