import { heavyUser } from '../bench/heavyUser';
import { NOW } from '../tests/moment';
import { isLoaded } from '../tests/page/isLoaded';
import { playOutside } from './playOutside';
import { showLooks } from './showLooks';

const FOLDER = '.cache/look';
const WIDTHS = [1280, 390];

/** Takes pictures of a page in both themes and languages, wide and narrow. */
export default async function look([path = '/', ...words]: string[]) {
  const records = words.includes('full') ? heavyUser(NOW.getTime()) : {};
  const name = path.replace(/\W+/g, '-').replace(/^-|-$/g, '') || 'start';
  await showLooks(
    () => ({ records }),
    async (page, { theme, language }) => {
      await playOutside(page.context());
      for (const width of WIDTHS) {
        await page.setViewportSize({ width, height: 900 });
        await page.goto(path, { waitUntil: 'networkidle' });
        // The page with the controls always shows a loading module, so this may time out.
        await page.waitForFunction(isLoaded, null, { timeout: 5000 }).catch(() => {});
        const file = `${FOLDER}/${[name, ...words, theme, language, width].join('-')}.png`;
        await page.screenshot({ path: file });
        console.log(file);
      }
    },
  );
}
