/*
 * Tests in a real browser that a card keeps its state and its frame while the board around it is
 * redrawn. A test gives Board a map of columns to card names, and showing() reads the same kind of
 * map back from the page, so that the two can be compared directly. The values in seen and
 * isBroken belong to the module and are not reset between tests.
 */
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { BoardCardHostProvider, BoardCardHosts, BoardCardSlot } from './BoardCardHosts';

/** Stands for a player, and counts how often its frame was loaded. */
function Player({ name }: { name: string }) {
  // A frame that reloads in place raises this to 2. A player that is mounted anew starts again at
  // 0 and gets back to 1, so the count alone does not reveal that; the text and the focus of the
  // note do.
  const [loads, setLoads] = useState(0);
  const [text, setText] = useState('');
  return (
    <div data-card={name}>
      <iframe title={name} srcDoc="<p>plays" onLoad={() => setLoads((count) => count + 1)} />
      <output aria-label={`Loads of ${name}`}>{loads}</output>
      <input
        aria-label={`Note on ${name}`}
        value={text}
        onChange={(e) => setText(e.target.value)}
      />
    </div>
  );
}

type Columns = Record<string, string[]>;

function Board({ columns }: { columns: Columns }) {
  return (
    <BoardCardHostProvider>
      {Object.entries(columns).map(([column, names]) => (
        <section key={column} aria-label={column}>
          {names.map((name) => (
            <BoardCardSlot key={name} itemId={name}>
              <Player name={name} />
            </BoardCardSlot>
          ))}
        </section>
      ))}
      <BoardCardHosts />
    </BoardCardHostProvider>
  );
}

/**
 * Only cards inside a section count, so one that is kept elsewhere in the page is left out, and an
 * empty column gives an empty list. The order of the cards matters in a comparison, that of the
 * columns does not.
 */
function showing(): Columns {
  const columns = [...document.querySelectorAll('section')];
  return Object.fromEntries(
    columns.map((column) => [
      column.ariaLabel,
      Array.from(
        column.querySelectorAll<HTMLElement>('[data-card]'),
        ({ dataset }) => dataset.card,
      ),
    ]),
  ) as Columns;
}

test.each<[string, Columns]>([
  ['from one column to several', { left: ['b'], middle: ['a'], right: ['c'] }],
  ['into another order', { left: ['c', 'a', 'b'] }],
  ['to the end', { left: ['b', 'c', 'a'] }],
  ['into the large view', { large: ['a', 'b', 'c'] }],
])('a player in a card goes on playing when the cards move %s', async (_where, columns) => {
  const before = { left: ['a', 'b', 'c'] };
  const { rerender } = await render(<Board columns={before} />);
  for (const name of before.left) {
    await expect.element(page.getByLabelText(`Loads of ${name}`)).toHaveTextContent('1');
  }
  await page.getByLabelText('Note on a').fill('half a');

  // Goes to the new places and back, so that each move is also tried in the other direction.
  for (const places of [columns, before]) {
    await rerender(<Board columns={places} />);
    // Read without waiting: the cards have to be in place as soon as the rerender is done.
    expect(showing()).toEqual(places);
    // Filling in the note focused it, and an element that is taken out and inserted again would
    // lose the focus.
    await expect.element(page.getByLabelText('Note on a')).toHaveFocus();
  }
  // A frame that loads anew would do so within this time.
  await new Promise((done) => setTimeout(done, 200));
  for (const name of before.left) {
    await expect.element(page.getByLabelText(`Loads of ${name}`)).toHaveTextContent('1');
  }
});

const seen: (Element | null)[] = [];
const Look = () => void seen.push(document.querySelector('section'));

test('the first cards are drawn along with the board, since all at once after it would hold up the page', async () => {
  await render(
    <BoardCardHostProvider>
      <section>
        <BoardCardSlot itemId="a">
          <Look />
        </BoardCardSlot>
      </section>
      <BoardCardHosts />
    </BoardCardHostProvider>,
  );
  // A single null means that the card was drawn once, before the section was in the document.
  // Drawn after the board, it would have found the section.
  expect(seen).toEqual([null]);
});

test('a browser that cannot move players without reloading them shows the cards as well', async () => {
  const move = Object.getOwnPropertyDescriptor(Element.prototype, 'moveBefore') ?? {};
  // Has to be gone before the render, since the provider looks for the method once, when it is
  // mounted. Putting it back later does not change a board that already stands.
  Reflect.deleteProperty(Element.prototype, 'moveBefore');
  const columns = { left: ['a', 'b'], right: ['c'] };
  await render(<Board columns={columns} />);
  Object.defineProperty(Element.prototype, 'moveBefore', move);
  expect(showing()).toEqual(columns);
});

test('a card that is shown nowhere is removed after a moment, and keeps its state if it comes back before', async () => {
  const { rerender } = await render(<Board columns={{ left: ['a'] }} />);
  await page.getByLabelText('Note on a').fill('kept');
  await rerender(<Board columns={{ left: [] }} />);
  // Follows without a pause, so that the card returns before its removal is due.
  await rerender(<Board columns={{ right: ['a'] }} />);
  await expect.element(page.getByLabelText('Note on a')).toHaveValue('kept');

  await rerender(<Board columns={{ left: [] }} />);
  // Polled, because the removal comes some time after the rerender.
  await expect.poll(() => document.querySelector('[data-card]')).toBeNull();
  await rerender(<Board columns={{ right: ['a'] }} />);
  await expect.element(page.getByLabelText('Note on a')).toHaveValue('');
});

test('a card keeps its state while the large view fills up, however long the others before it take', async () => {
  const names = ['a', 'b', 'c', 'd'];
  const { rerender } = await render(<Board columns={{ left: names }} />);
  await page.getByLabelText('Note on d').fill('kept');
  // With one more card every 200 ms, d is in no column for the first three steps and returns only
  // in the fourth.
  for (const count of [1, 2, 3, 4]) {
    await rerender(<Board columns={{ large: names.slice(0, count) }} />);
    await new Promise((done) => setTimeout(done, 200));
  }
  await expect.element(page.getByLabelText('Note on d')).toHaveValue('kept');
});

/**
 * Stands outside React, so that changing it redraws nothing and only the click on the button leads
 * to another attempt.
 */
let isBroken = true;
function Fragile({ name }: { name: string }) {
  if (isBroken && name === 'a') throw new Error('No card');
  return <p>Card {name}</p>;
}

test('a card that cannot be drawn does not affect the others, and can be tried again', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  await render(
    <BoardCardHostProvider>
      {['a', 'b'].map((name) => (
        <BoardCardSlot key={name} itemId={name}>
          <Fragile name={name} />
        </BoardCardSlot>
      ))}
      <BoardCardHosts />
    </BoardCardHostProvider>,
  );
  await expect.element(page.getByText('Card b')).toBeVisible();
  isBroken = false;
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect.element(page.getByText('Card a')).toBeVisible();
});
