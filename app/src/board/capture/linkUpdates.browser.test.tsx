/*
 * Tests how cards get the details of their links, with `fetch` replaced so that each test decides
 * when and what the server answers. A small board shows the state of the first card's update, and
 * its buttons start an update, replace the link or add words around it. The results are read from
 * local storage, which each test fills before it renders the board.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import type { BoardItem } from '../../records/card/boardItem';
import { useStoredBoard } from '../state/useStoredBoard';
import { useLinkUpdates } from './useLinkUpdates';

const PAGE = 'https://a.example/page';
const readCard = (): BoardItem => JSON.parse(localStorage.getItem('nefo-pasteboard') ?? '[]')[0];
const button = (name: string) => page.getByRole('button', { name });
const state = page.getByRole('status');

/**
 * Belongs to the latest request, as each call of `fetch` replaces it. A test that wants to answer
 * an earlier one has to keep its function first.
 */
let answer = (_title: string) => {};
const asked = vi.spyOn(window, 'fetch');
beforeEach(() => {
  asked.mockReset().mockImplementation(
    () =>
      new Promise((resolve) => {
        answer = (title) => resolve(Response.json({ metadata: { title } }));
      }),
  );
});

function Board() {
  const board = useStoredBoard();
  const { fetchItemMetadataNow, refreshItemMetadata, getRefreshState } = useLinkUpdates(board);
  const card = board.items[0] as BoardItem;
  const write = (content: string) => {
    board.setItems(([card]) => [{ ...(card as BoardItem), content }]);
    // The new content is passed along, since `card` is still the one from before the change.
    fetchItemMetadataNow(card.id, content);
  };
  return (
    <>
      <button type="button" onClick={() => refreshItemMetadata(card.id)}>
        Update
      </button>
      <button type="button" onClick={() => write(`${PAGE}/2`)}>
        Edit
      </button>
      <button type="button" onClick={() => board.setItems([{ ...card, content: `Read ${PAGE}` }])}>
        Write on
      </button>
      <p role="status">{getRefreshState(card) ?? 'idle'}</p>
    </>
  );
}

function storeCard(card: Partial<BoardItem>) {
  const whole = { id: 5, type: 'text', content: PAGE, ...card };
  localStorage.setItem('nefo-pasteboard', JSON.stringify([whole]));
}

test('an update shows how it went, and keeps a title that the user wrote', async () => {
  storeCard({ metadata: { title: 'Mine', titleEdited: true } });
  await render(<Board />);
  await button('Update').click();
  await expect.element(state).toHaveTextContent('loading');
  answer('Tea');
  await expect.element(state).toHaveTextContent('success');
  // The domain shows that the answer was stored although the title was kept.
  expect(readCard().metadata).toMatchObject({ title: 'Mine', domain: 'a.example' });
  await button('Update').click();
  await expect.element(state).toHaveTextContent('loading');
  answer('Cake');
  // The title of the user hides the new one, so the second answer changes nothing on the card.
  await expect.element(state).toHaveTextContent('unchanged');
});

test('a card that gets another link loses the details of the former one', async () => {
  storeCard({ metadata: { title: 'Tea', description: 'Green', isFetched: true } });
  await render(<Board />);
  await button('Update').click();
  // Kept before the edit, whose own request replaces `answer`.
  const answerFirst = answer;
  await button('Edit').click();
  await expect.element(state).toHaveTextContent('idle');
  // The details of the former link are gone before any answer arrives, and the host serves as
  // title until then.
  expect(readCard().metadata).toMatchObject({ title: 'a.example', description: null });
  // The answer for the former link comes first, and must not end up on the card.
  answerFirst('Late');
  answer('Cake');
  await expect.poll(() => readCard().metadata?.title).toBe('Cake');
});

test('a link gets its title also if words were added to the card meanwhile', async () => {
  storeCard({});
  await render(<Board />);
  await button('Update').click();
  // This button changes the card without asking for details, so the first request is still the one
  // that answers.
  await button('Write on').click();
  answer('Cake');
  const expected = { content: `Read ${PAGE}`, metadata: { title: 'Cake' } };
  await expect.poll(readCard).toMatchObject(expected);
});

test('the end of an outdated update does not change the shown state of the current one', async () => {
  storeCard({});
  await render(<Board />);
  await button('Update').click();
  const answerFirst = answer;
  await button('Edit').click();
  answer('Cake');
  await expect.poll(() => readCard().metadata?.title).toBe('Cake');
  await button('Update').click();
  await expect.element(state).toHaveTextContent('loading');
  answerFirst('Late');
  // The late answer needs time to do harm, since the state is `loading` before it as well.
  await new Promise((resolve) => setTimeout(resolve, 600));
  expect(state.element().textContent).toBe('loading');
  answer('Cake');
  await expect.element(state).toHaveTextContent('unchanged');
});

test('a request that was refused is repeated after growing pauses', async () => {
  // Each request takes the next status, so the third one succeeds.
  const answers = [429, 429, 200];
  asked.mockImplementation(async () =>
    Response.json({ metadata: { title: 'Cake' } }, { status: answers.shift() }),
  );
  const pauses: number[] = [];
  // Taken before the spy is installed, which would otherwise call itself.
  const { setTimeout } = window;
  vi.spyOn(window, 'setTimeout').mockImplementation(((run: () => void, ms = 0, ...rest: []) => {
    // Short timers, such as those of polling, run as usual. Pauses of a minute or more are noted
    // and skipped.
    if (ms < 60_000) return setTimeout(run, ms, ...rest);
    pauses.push(ms);
    return setTimeout(run, 0, ...rest);
  }) as typeof setTimeout);
  storeCard({});
  await render(<Board />);
  await button('Edit').click();
  await expect.poll(() => readCard().metadata?.title).toBe('Cake');
  expect(pauses).toEqual([60_000, 120_000]);
});

test('a link that was never answered is looked up when the page starts, and no other', async () => {
  const cards = ['untitled', 'known', 'refused'].map((name) => ({
    id: name,
    type: 'text',
    content: `${PAGE}/${name}`,
    metadata: { title: 'a.example', isFetched: name === 'known' },
  }));
  localStorage.setItem('nefo-pasteboard', JSON.stringify(cards));
  const untitled = { title: 'a.example', isFetched: false };
  // An entry here means that the link was answered, though without a title, so it is not asked for
  // again. "known" is marked as fetched on its card, which leaves only "refused".
  localStorage.setItem('nefo-link-metadata', JSON.stringify({ [`${PAGE}/untitled`]: untitled }));
  asked.mockImplementation(async () => Response.json({ metadata: { title: 'Cake' } }));
  await render(<Board />);
  const readTitles = () =>
    JSON.parse(localStorage.getItem('nefo-pasteboard') ?? '[]').map(
      ({ metadata }: BoardItem) => metadata?.title,
    );
  await expect.poll(readTitles).toEqual(['a.example', 'a.example', 'Cake']);
  expect(asked).toHaveBeenCalledOnce();
});

test.each<[string, string, string]>([
  ['without a connection', PAGE, 'network'],
  ['a card', 'tavrin://board/7', 'idle'],
  ['another application', 'obsidian://open', 'idle'],
])('no request is sent: %s', async (_case, content, outcome) => {
  // All rows are offline, but only the first has a link to look up, so only that one reports the
  // missing connection.
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  storeCard({ content });
  await render(<Board />);
  await button('Update').click();
  await expect.element(state).toHaveTextContent(outcome);
  expect(asked).not.toHaveBeenCalled();
});
