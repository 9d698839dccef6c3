import type { BrowserContext, Page } from 'playwright';
import type { BoardItem } from '../app/src/records/card/boardItem';
import { playOutside } from '../dev/playOutside';
import { heavyUser } from './heavyUser';
import { compareRounds } from './longUse';
import type { Row } from './rows';

const ROUNDS = 12;
/** The places of the videos and music on the heavy user's board. */
const PLAYERS = { first: 12, last: 17 };

/** The heavy user's records, with one card for each kind of player at the top. */
export function playersFirst(): Record<string, unknown> {
  const records = heavyUser(Date.now());
  const cards = (records['nefo-pasteboard'] as BoardItem[]).map((card, place) => {
    const isPlayer = place >= PLAYERS.first && place <= PLAYERS.last;
    return { ...card, pinned: isPlayer, ...(isPlayer && { archivedAt: null, partition: null }) };
  });
  return { ...records, 'nefo-pasteboard': cards };
}

/** Opens the large board, plays all media and closes it, many times, and checks whether memory grows. */
export async function longPlay(profile: BrowserContext): Promise<Row[]> {
  await playOutside(profile);
  return compareRounds(profile, playEverything, ROUNDS, 'after playing');
}

async function playEverything(page: Page) {
  const board = page.locator('[data-dashboard-card=pasteboard]');
  const large = page.locator('[data-board-fullscreen]');
  await board.getByRole('tab').first().dispatchEvent('click');
  await board.locator('.module-title-toggle').dispatchEvent('click');
  await large.getByRole('button', { name: 'Play', exact: true }).first().waitFor();
  const count = await large.getByRole('button', { name: 'Play', exact: true }).count();
  for (let place = 0; place < count; place++) {
    await large.getByRole('button', { name: 'Play', exact: true }).first().dispatchEvent('click');
    await page.waitForTimeout(200);
  }
  if (!(await large.locator('iframe').count())) throw new Error('Nothing plays.');
  await page.keyboard.press('Escape');
  await board.getByRole('tab', { name: 'Reading' }).dispatchEvent('click');
  await page.waitForTimeout(1000);
}
