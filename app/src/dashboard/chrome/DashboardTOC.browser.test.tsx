import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { DEFAULT_LAYOUT } from '../../records/layout/defaultLayout';
import { DashboardTOC } from './DashboardTOC';

const HEIGHTS = { timer: 300, brainDump: 700, cycle: 900 };
const ITEMS = DEFAULT_LAYOUT.filter(({ id }) => id in HEIGHTS);
const list = page.getByRole('navigation', { includeHidden: true });
const current = () => list.element().querySelector('[aria-current=location]')?.textContent;
const opacity = () => getComputedStyle(list.element()).opacity;

/** The timer and the task list side by side, and the cycle below them. */
function Screen({ items = ITEMS }) {
  return (
    <>
      <div className="mx-auto flex w-200 flex-wrap">
        {Object.entries(HEIGHTS).map(([id, height]) => (
          <div
            key={id}
            data-dashboard-card={id as keyof typeof HEIGHTS}
            style={{ height, width: id === 'cycle' ? 800 : 400 }}
          />
        ))}
      </div>
      <div className="h-200" />
      <p className="fixed bottom-0 left-0">Beside the cards</p>
      <DashboardTOC items={items} />
    </>
  );
}

beforeEach(() => page.viewport(1280, 800));

test('the card that begins nearest to a quarter of the window is the current one', async () => {
  await render(<Screen />);
  for (const [scrolled, title] of [
    // Two cards begin at the same height, so the first one counts.
    [0, 'Focus Timer'],
    // The timer lies above a quarter of the window.
    [101, 'Brain Dump'],
    [400, 'Hormone Radar'],
    // All cards lie above it.
    [1500, 'Hormone Radar'],
  ] as const) {
    window.scrollTo(0, scrolled);
    await expect.poll(current).toBe(title);
  }
  window.scrollTo(0, 0);
});

test('the list appears while the pointer moves beside the cards, and scrolls to them', async () => {
  // The list disappears when the pointer rests, on a slow machine before it can be pressed.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  await render(<Screen />);
  expect(opacity()).toBe('0');
  await page.getByText('Beside the cards').hover();
  await expect.poll(opacity).toBe('1');
  await page.getByRole('button', { name: 'Hormone Radar' }).click();
  await expect.poll(() => window.scrollY).toBe(700);

  // While the pointer is over a card, the list soon disappears.
  await userEvent.hover(document.querySelector('[data-dashboard-card=cycle]') as Element);
  vi.advanceTimersByTime(900);
  await expect.poll(opacity).toBe('0');
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}');
  await expect.poll(opacity).toBe('1');
});

test('there is no list in a narrow window, nor for a single card', async () => {
  const screen = await render(<Screen />);
  await page.viewport(1119, 800);
  await expect.element(list).not.toBeVisible();
  await screen.rerender(<Screen items={ITEMS.slice(0, 1)} />);
  expect(list.elements()).toEqual([]);
});
