import { gzipSync } from 'node:zlib';
import type { BrowserContext, Response } from 'playwright';

/** Opens the application cold and tells when it could be used and what had to be sent for it. */
export async function firstScreen(profile: BrowserContext) {
  const page = await profile.newPage();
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
  // What comes after the first screen is not part of it.
  page.removeAllListeners('response');
  const code = (await Promise.all(sent)).reduce((sum, size) => sum + size, 0);

  const client = await profile.newCDPSession(page);
  await client.send('HeapProfiler.collectGarbage');
  const { usedSize: memory } = await client.send('Runtime.getHeapUsage');
  await profile.close();
  return { usable, code, memory };
}

async function compressedCode(response: Response): Promise<number> {
  const isCode = /html|javascript|css|json/.test(response.headers()['content-type'] ?? '');
  return isCode ? gzipSync(await response.body()).length : 0;
}
