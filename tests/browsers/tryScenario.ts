import { mkdir, writeFile } from 'node:fs/promises';
import { setTimeout as wait } from 'node:timers/promises';
import { isLoaded } from '../page/isLoaded';
import { openPage, type Page, until } from './page';
import type { Screen } from './screen';
import type { Server } from './serve';
import type { Wire } from './wire';

export type Scenario = (workspace: {
  /** Puts records into page storage, by storage key. */
  store: (records: Record<string, unknown>) => Promise<void>;
  /** Waits until the page is complete, or for what else is asked of it. */
  openWindow: (path: string, isReady?: () => boolean) => Promise<Page>;
  /** Waits until the browser has saved a file with that text. */
  expectDownload: (text: string) => Promise<void>;
}) => Promise<void>;

/** Runs the scenario with empty page storage and returns what went wrong. */
export async function tryScenario(
  scenario: Scenario,
  wire: Wire,
  screen: Screen,
  { origin, faults }: Server,
): Promise<string[]> {
  faults.length = 0;
  // A picture: a page of this origin that runs none of the application's code.
  const still = await open('/icon48.png');
  const pages = [still];
  await still.read(() => localStorage.clear());
  try {
    await scenario({
      async openWindow(path, isReady = isLoaded) {
        const page = await open(path);
        pages.push(page);
        await page.expect(true, isReady);
        return page;
      },
      store: (records) =>
        still.read((records) => {
          for (const [key, value] of Object.entries(records)) {
            localStorage.setItem(key, JSON.stringify(value));
          }
        }, records),
      expectDownload: (text) =>
        until(async () => {
          const files = await screen.readDownloads();
          return files.some((file) => file.includes(text)) ? '' : `no file holds ${text}`;
        }),
    });
  } catch (error) {
    const picture = '.cache/browsers.png';
    await mkdir('.cache', { recursive: true });
    await writeFile(picture, (await pages.at(-1)?.takePicture()) ?? '', 'base64');
    faults.push(error instanceof Error ? error.message : String(error), picture);
  }
  for (const page of pages) await page.close();
  // Reports of errors that happened while the pages closed may still be on their way.
  await wait(200);
  return [...faults];

  async function open(path: string): Promise<Page> {
    return openPage(wire, screen, await wire.open(origin + path));
  }
}
