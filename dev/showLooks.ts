/*
 * Starts a development server and one browser, then gives each pair of theme and language a fresh
 * profile, so nothing stored in one look reaches the next. The caller supplies the records and
 * does the work on the page.
 */
import { chromium, type Page } from 'playwright';
import { createServer } from 'vite';
import { SHOT_LANGUAGES, SHOT_THEMES } from '../app/site/shots';
import { installFonts } from '../scripts/setup.mjs';
import { BROWSER } from '../tests/browser';
import { NOW } from '../tests/moment';
import { openProfile, type Start } from '../tests/profile';

export type Language = (typeof SHOT_LANGUAGES)[number];
type Look = { theme: (typeof SHOT_THEMES)[number]; language: Language };

/** Calls `act` with an empty page for each theme and language, one after the other. */
export async function showLooks(
  start: (language: Language) => Start,
  act: (page: Page, look: Look) => Promise<void>,
) {
  installFonts();
  // Without watching and hot reloads, an edited file does not reload a page during a picture.
  const server = await createServer({ logLevel: 'warn', server: { watch: null, hmr: false } });
  await server.listen();
  // The address is known only once the server listens.
  const origin = new URL(server.resolvedUrls?.local[0] ?? '').origin;
  const browser = await chromium.launch(BROWSER);
  for (const theme of SHOT_THEMES) {
    for (const language of SHOT_LANGUAGES) {
      // `records` is taken out to be merged with the theme and language. The other options come
      // last below and can replace the defaults.
      const { records, ...options } = start(language);
      const profile = await openProfile(browser, origin, {
        records: { ...records, 'nefo-darkmode-v3': theme, 'nefo-language': language },
        locale: language,
        colorScheme: theme,
        ...options,
      });
      // This comes before the page opens, so its first scripts already see the fixed date.
      await profile.clock.setFixedTime(NOW);
      await act(await profile.newPage(), { theme, language });
      await profile.close();
    }
  }
  await browser.close();
  await server.close();
}
