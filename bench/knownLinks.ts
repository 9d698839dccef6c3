/*
 * Measures how much longer a board takes to show links than plain texts, and how many requests the
 * links cause. Each run opens both boards one after the other in new profiles, and the plain one
 * serves as the floor for the other. Both show the same titles, so the difference comes from the
 * links.
 */
import type { BoardItem } from '../app/src/records/card/boardItem';
import type { NewProfile } from './main';
import { FRAME_MS } from './paint';
import type { Row } from './rows';

const RUNS = 9;
const LINKS = 1000;

/** Compares a board of links whose titles are stored with one of the same texts without links. */
export async function knownLinks(newProfile: NewProfile): Promise<Row[]> {
  const rows: Row[] = [];
  for (let run = 0; run < RUNS; run++) {
    const { painted: plain } = await openBoard(newProfile, (title) => ({ content: title }));
    const { painted, asked } = await openBoard(newProfile, (title, place) => ({
      content: `https://example.org/articles/${place}`,
      metadata: { title, icon: '/icon48.png', domain: 'example.org', isFetched: true },
    }));
    rows.push(
      {
        what: '1,000 links on the board',
        measured: painted,
        floor: plain,
        goal: plain + FRAME_MS,
      },
      { what: 'questions about them', measured: asked, goal: 0, unit: '' },
    );
  }
  return rows;
}

async function openBoard(
  newProfile: NewProfile,
  describe: (title: string, place: number) => Partial<BoardItem>,
) {
  // Place 0 is the newest card, and each further one is a minute older. `describe` is spread last
  // and may override these defaults.
  const cards = Array.from({ length: LINKS }, (_, place) => ({
    id: place + 1,
    type: 'text',
    createdAt: new Date(Date.now() - place * 60_000).toISOString(),
    ...describe(`An article about tea ${place}`, place),
  }));
  // The given records replace the heavy user's default ones, so the board holds these cards alone.
  const profile = await newProfile({ 'nefo-pasteboard': cards });
  const page = await profile.newPage();
  const requests: URL[] = [];
  page.on('request', (request) => void requests.push(new URL(request.url())));
  await page.goto('/board');
  const painted = await page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        // Matches place 2, but also 20 or 200, so any of these cards ends the wait. The time
        // counts from the start of the navigation, and the extra frame lets the text be painted
        // first.
        const look = () => {
          const isThere = document.body.textContent.includes('An article about tea 2');
          if (isThere) requestAnimationFrame(() => resolve(performance.now()));
          else requestAnimationFrame(look);
        };
        look();
      }),
  );
  // Further questions about the links would be sent within this time.
  await page.waitForTimeout(500);
  const { origin } = new URL(page.url());
  await profile.close();
  // Counts requests to other sites and to the application's own `/api/`. Scripts and the icon come
  // from the same origin and are left out.
  const asked = requests.filter((url) => url.origin !== origin || url.pathname.startsWith('/api/'));
  return { painted, asked: asked.length };
}
