import { gzipSync } from 'node:zlib';
import type { BrowserContext, Response } from 'playwright';

/** Opens the application without caches: when can it be used, what does it load, what comes after? */
export async function firstScreen(profile: BrowserContext, slowdown = 1) {
  const page = await profile.newPage();
  const client = await profile.newCDPSession(page);
  await client.send('Emulation.setCPUThrottlingRate', { rate: slowdown });
  const sent: Promise<number>[] = [];
  page.on('response', (response) => void sent.push(compressedCode(response)));

  await page.goto('/');
  const usable = await page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        const look = () => {
          const isLaunching = document.querySelector('#app-launch-screen:not(.is-hidden)');
          const composer = document.querySelector('textarea, input, [contenteditable]');
          if (composer && !isLaunching) resolve(performance.now());
          else requestAnimationFrame(look);
        };
        look();
      }),
  );
  // Files that load after the first screen do not count.
  page.removeAllListeners('response');
  const code = (await Promise.all(sent)).reduce((sum, size) => sum + size, 0);

  const longestTask = await page.evaluate(findLongestTask, usable);

  await client.send('HeapProfiler.collectGarbage');
  const { usedSize: memory } = await client.send('Runtime.getHeapUsage');
  await profile.close();
  return { usable, code, memory, longestTask };
}

/** Runs in the page until the last module is there. Browsers report only tasks over 50 ms. */
async function findLongestTask(since: number): Promise<number> {
  let longest = 0;
  const observer = new PerformanceObserver((list) => {
    for (const { startTime, duration } of list.getEntries()) {
      if (startTime > since) longest = Math.max(longest, duration);
    }
  });
  observer.observe({ type: 'longtask', buffered: true });
  const rest = () => new Promise((resolve) => setTimeout(resolve, 1000));
  do await rest();
  while (document.querySelector('[data-loading]'));
  await rest();
  return longest;
}

async function compressedCode(response: Response): Promise<number> {
  const isCode = /html|javascript|css|json/.test(response.headers()['content-type'] ?? '');
  return isCode ? gzipSync(await response.body()).length : 0;
}
