import { mkdir } from 'node:fs/promises';
import { chromium } from 'playwright';
import { createServer } from 'vite';
import { heavyUser } from '../bench/heavyUser';
import { installFonts } from '../scripts/setup.mjs';
import { BROWSER } from '../tests/browser';
import { NOW } from '../tests/moment';
import { isLoaded } from '../tests/page/isLoaded';
import { openProfile } from '../tests/profile';
import { playOutside } from './playOutside';

const FOLDER = '.cache/look';
const WIDTHS = [1280, 390];

/** Takes pictures of a page in both themes and languages, wide and narrow. */
export default async function look([path = '/', ...words]: string[]) {
  installFonts();
  const records = words.includes('full') ? heavyUser(NOW.getTime()) : {};
  const server = await createServer({ logLevel: 'warn' });
  await server.listen();
  const origin = new URL(server.resolvedUrls?.local[0] ?? '').origin;
  const browser = await chromium.launch(BROWSER);
  await mkdir(FOLDER, { recursive: true });

  for (const theme of ['light', 'dark'] as const) {
    for (const language of ['en', 'zh-CN']) {
      const profile = await openProfile(browser, origin, {
        records: { ...records, 'nefo-darkmode-v3': theme, 'nefo-language': language },
        locale: language,
        colorScheme: theme,
      });
      await profile.clock.setFixedTime(NOW);
      await playOutside(profile);
      const page = await profile.newPage();
      for (const width of WIDTHS) {
        await page.setViewportSize({ width, height: 900 });
        await page.goto(path, { waitUntil: 'networkidle' });
        // The page with the controls always shows a loading module, so this may time out.
        await page.waitForFunction(isLoaded, null, { timeout: 5000 }).catch(() => {});
        const name = path.replace(/\W+/g, '-').replace(/^-|-$/g, '') || 'start';
        const file = `${FOLDER}/${[name, ...words, theme, language, width].join('-')}.png`;
        await page.screenshot({ path: file });
        console.log(file);
      }
      await profile.close();
    }
  }
  await browser.close();
  await server.close();
}
