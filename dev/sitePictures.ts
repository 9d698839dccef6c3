/*
 * Photographs the pages listed in `SHOTS` with invented records and stores them as WebP files, one
 * for each theme and language. `showLooks` opens the page for each look, and the loop then reuses
 * it for all shots. Each picture is taken as PNG, and `compress` converts it inside that same page
 * before it is written.
 */
import { writeFile } from 'node:fs/promises';
import type { Page } from 'playwright';
import { SHOTS } from '../app/site/shots';
import type { BoardItem } from '../app/src/records/card/boardItem';
import { getTagColorClasses } from '../app/src/records/task/stickyStyle';
import type { Task } from '../app/src/records/task/task';
import { NOW } from '../tests/moment';
import { isLoaded } from '../tests/page/isLoaded';
import { type Language, showLooks } from './showLooks';

const FOLDER = 'app/site/pictures';
const README_PICTURE = 'dev/dashboard.png';
const SCALE = 1.2;
const QUALITY = 0.45;

/** Takes the pictures for the web site, in both themes and languages, and the one for the README. */
export default async function takeSitePictures(names: string[]) {
  const start = (language: Language) => ({
    records: sampleRecords(language),
    deviceScaleFactor: SCALE,
    reducedMotion: 'reduce' as const,
  });
  await showLooks(start, async (page, { theme, language }) => {
    for (const [name, shot] of Object.entries(SHOTS)) {
      const { path, width, height } = shot;
      // An empty list of names means all shots.
      if (names.length && !names.includes(name)) continue;
      // For a part of a page, the window is large enough to show all of it.
      const part = 'part' in shot && page.locator(shot.part).first();
      // The size is set before the page opens, so the layout is right from the start. A part 400
      // wide still gets a window of 960, and one 1200 wide gets 1200.
      await page.setViewportSize(
        part ? { width: Math.max(width, 960), height: 4000 } : { width, height },
      );
      await open(page, `${path}?theme=${theme}&lang=${language}`);
      const file = `${FOLDER}/${name}-${theme}-${language}.webp`;
      // A shot without a part, or whose part has no box, starts at the top left corner.
      const { x, y } = (part && (await part.boundingBox())) || { x: 0, y: 0 };
      const around = 'around' in shot ? shot.around : 0;
      // The margin only moves the start: a part at 100 with 20 around it is cut from 80. Width and
      // height come from the shot, so they must include the margin on both sides. They are in CSS
      // pixels, so a width of 400 gives 480 pixels in the file at a scale of 1.2.
      const picture = await page.screenshot({
        clip: { x: x - around, y: y - around, width, height },
      });
      await writeFile(file, await compress(page, picture));
      console.log(file);
    }
    // The README needs one look only, and a run for chosen names leaves its picture alone.
    if (theme === 'light' && language === 'en' && !names.length) {
      await page.setViewportSize({ width: 1280, height: 860 });
      await open(page, '/');
      await page.screenshot({ path: README_PICTURE });
      console.log(README_PICTURE);
    }
  });
}

async function open(page: Page, address: string) {
  await page.goto(address, { waitUntil: 'networkidle' });
  // A quiet network does not prove that the page is complete, so this also waits for `isLoaded`.
  // Unlike in `look.ts`, a timeout here stops the run.
  await page.waitForFunction(isLoaded);
}

/** The browser compresses pictures better on a canvas than in a screenshot. */
async function compress(page: Page, picture: Buffer): Promise<Buffer> {
  // The function runs in the browser and cannot see this module's constants, so both values are
  // passed as arguments.
  const data = await page.evaluate(
    async ([source, quality]) => {
      const image = Object.assign(new Image(), { src: `data:image/png;base64,${source}` });
      // Before decoding, the image may have no size and would draw nothing.
      await image.decode();
      const canvas = document.createElement('canvas');
      canvas.width = image.width;
      canvas.height = image.height;
      canvas.getContext('2d')?.drawImage(image, 0, 0);
      return canvas.toDataURL('image/webp', quality);
    },
    [picture.toString('base64'), QUALITY] as const,
  );
  // Removes all up to the comma, `data:image/webp;base64,`, which is not part of the picture.
  // Base64 itself contains no comma.
  return Buffer.from(data.replace(/^.*,/, ''), 'base64');
}

/** The records of an ordinary user in the middle of a week. */
function sampleRecords(language: Language): Record<string, unknown> {
  // Any language but `en` gets the Chinese text.
  const say = (chinese: string, english: string) => (language === 'en' ? english : chinese);
  // One day before `NOW`, so the records have the same age in every run.
  const createdAt = new Date(NOW.getTime() - 86_400_000).toISOString();
  // The text is also the id, so no two tasks may share a text in one language. `dueDate` takes a
  // day, a moment with a time, or null for none.
  const task = (text: string, color: string, dueDate: string | null, done = false): Task => ({
    id: text,
    text,
    done,
    dueDate,
    createdAt,
    updatedAt: createdAt,
    completedAt: done ? createdAt : null,
    colorClass: getTagColorClasses(color),
    subtasks: [],
  });
  const card = (id: number, content: string): BoardItem => ({
    id,
    type: 'text',
    content,
    createdAt,
    updatedAt: createdAt,
  });
  // `showLooks` adds the theme and language to these keys. The dates below are fixed, while
  // `createdAt` follows `NOW`: whoever moves `NOW` must move them too.
  return {
    'nefo-auto-hide-nav': true,
    'nefo-pasteboard-columns-main': 2,
    'nefo-tasks': [
      task(
        say('写完报告的提纲', 'Finish the report outline'),
        'bg-yellow-100',
        '2026-09-18T13:00:00.000Z',
      ),
      task(
        say('给房东打电话修暖气', 'Call the landlord about the heater'),
        'bg-blue-50',
        '2026-09-19',
      ),
      task(say('给绿萝浇水', 'Water the plants'), 'bg-green-100', null, true),
      task(
        say('预约牙医，图书馆旁边那家', 'Book the dentist near the library'),
        'bg-rose-100',
        '2026-09-22',
      ),
      task(
        say('想法：用短语音代替长邮件', 'Idea: voice notes instead of long mails'),
        'bg-purple-100',
        null,
      ),
      task(say('交房租', 'Pay the rent'), 'bg-blue-50', '2026-09-02'),
      task(say('给妈妈挑礼物', 'Find a present for Mom'), 'bg-rose-100', '2026-09-25'),
    ],
    'nefo-pasteboard': [
      card(
        1,
        say(
          '**购物**\n- [x] 燕麦\n- [ ] 柠檬\n- [ ] 灯泡',
          '**Shopping**\n- [x] Oats\n- [ ] Lemons\n- [ ] Light bulbs',
        ),
      ),
      card(
        2,
        say('推掉第二个会。一小时够了。', 'Say no to the second meeting. One hour is enough.'),
      ),
      card(
        3,
        say(
          '**阳台小书房**\n\n先量尺寸，再看折叠桌。架子别买太深的。',
          '**A study on the balcony**\n\nMeasure first, then look at folding tables. No deep shelves.',
        ),
      ),
      card(4, say('做完比做好更要紧。', 'Done is kind. Perfect is late.')),
      card(
        5,
        say(
          '**周末想去的地方**\n- 河边那家书店\n- 旧车站的展览',
          '**For the weekend**\n- The bookshop by the river\n- The show at the old station',
        ),
      ),
      card(6, say('问问小米：第二稿看得怎么样了？', 'Ask Mina about the second draft')),
    ],
    'nefo-cycle': { startDate: '2026-09-07', cycleLength: 28, periodLength: 5 },
  };
}
