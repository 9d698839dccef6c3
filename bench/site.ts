import type { NewProfile } from './main';
import type { Row } from './rows';

const RUNS = 5;
/** An old phone with a slow connection: 1.6 Mbit/s, and 150 ms for each answer. */
const SLOWDOWN = 4;
const LINE = { offline: false, latency: 150, downloadThroughput: 2e5, uploadThroughput: 2e5 };

/** How soon visitors can read a page of the web site, and how much is loaded until they scroll. */
export async function site(newProfile: NewProfile): Promise<Row[]> {
  const rows: Row[] = [];
  for (const path of ['/product', '/product/board']) {
    for (let run = 0; run < RUNS; run++) {
      const profile = await newProfile({});
      const page = await profile.newPage();
      const client = await profile.newCDPSession(page);
      await client.send('Network.enable');
      await client.send('Network.emulateNetworkConditions', LINE);
      await client.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
      let sent = 0;
      client.on('Network.loadingFinished', ({ encodedDataLength }) => {
        sent += encodedDataLength;
      });
      await page.goto(path, { waitUntil: 'networkidle' });
      const measured = await page.evaluate(
        () => performance.getEntriesByName('first-contentful-paint')[0]?.startTime,
      );
      rows.push(
        { what: `text of ${path}, slow line`, measured, goal: 1000 },
        { what: `sent for ${path}`, measured: sent / 1000, goal: 100, unit: 'kB' },
      );
      await profile.close();
    }
  }
  return rows;
}
