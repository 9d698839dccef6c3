/*
 * Checks in a real browser when the bar at the lower edge collapses to its help button and when it
 * expands. The bar's measured width stands for its state: 44 pixels when collapsed, more than 200
 * when expanded.
 */
import { type ComponentProps, useState } from 'react';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { drawn } from '../../../../tests/page/drawn';
import { finger } from '../../../../tests/page/finger';
import { LevelBadge } from './LevelBadge';
import { Navigation } from './Navigation';

const LEVEL = {
  level: 2,
  xpIntoLevel: 15,
  levelCost: 72,
  daysActive: 9,
  archivedCount: 12,
  likedCount: 1,
};
/**
 * Shared by the tests, so a test that counts the calls has to clear it first.
 */
const onHelp = vi.fn();
const button = (name: string) => page.getByRole('button', { name });
/**
 * Leaves out the border, so a collapsed bar without padding measures just its 44-pixel button.
 */
const width = () => page.getByRole('navigation').element().clientWidth;

/**
 * Holds the open state as the page would, so that pressing the layouts button really toggles it.
 * Given props come last and override the defaults.
 */
function Screen(props: Partial<ComponentProps<typeof Navigation>>) {
  const [isLayoutPopoverOpen, setLayoutPopoverOpen] = useState(false);
  return (
    <>
      <button type="button">Elsewhere</button>
      <Navigation
        isLayoutPopoverOpen={isLayoutPopoverOpen}
        setLayoutPopoverOpen={setLayoutPopoverOpen}
        onHelp={onHelp}
        autoHide
        level={<LevelBadge {...LEVEL} />}
        isZen={false}
        isMuted={false}
        setMuted={() => {}}
        {...props}
      />
    </>
  );
}

test('only the help button is visible until the pointer, the keyboard or an open list needs the rest', async () => {
  await render(<Screen />);
  await expect.poll(width).toBe(44);

  await button('Help').hover();
  await button('Layouts').click();
  await button('Elsewhere').hover();
  await expect.poll(width).toBeGreaterThan(200);
  // A bar that had begun to collapse would still be wide for a while. The width is therefore
  // measured again after all running transitions have ended.
  await drawn();
  const moves = page.getByRole('navigation').element().getAnimations({ subtree: true });
  await Promise.all(moves.map(({ finished }) => finished));
  expect(width()).toBeGreaterThan(200);

  // Closes the list, and the press elsewhere then takes the focus out of the bar, so no reason to
  // stay expanded is left.
  await button('Layouts').click();
  await button('Elsewhere').click();
  await expect.poll(width).toBe(44);

  // The focus starts on the button before the bar. The bar itself has a tabIndex of -1 and is
  // skipped, so one Tab reaches Help.
  await userEvent.keyboard('{Tab}');
  await expect.element(button('Help')).toHaveFocus();
  await expect.poll(width).toBeGreaterThan(200);
});

test('a finger’s first press shows the buttons without pressing one', async () => {
  onHelp.mockClear();
  await render(<Screen />);
  await expect.poll(width).toBe(44);
  const press = async (name: string) => {
    const { x, y } = button(name).element().getBoundingClientRect();
    // Half of 44 is 22, so the finger lands in the middle of the button.
    await finger.press(x + 22, y + 22);
    await finger.lift();
  };
  await press('Help');
  await expect.poll(width).toBeGreaterThan(200);
  expect(onHelp).not.toHaveBeenCalled();
  await press('Layouts');
  await expect.element(button('Layouts')).toHaveAttribute('aria-expanded', 'true');
  await press('Help');
  // Only the last press on Help counts, as the first one was used up by expanding the bar.
  await expect.poll(() => onHelp.mock.calls.length).toBe(1);
});

test('the details of the level show the way to the next one', async () => {
  await render(<Screen autoHide={false} />);
  // The pointer may still be where another test has left it.
  await button('Elsewhere').hover();
  const details = page.getByRole('tooltip', { includeHidden: true });
  await expect.element(details).not.toBeVisible();
  await button('Level 2').hover();
  await expect.element(details).toBeVisible();
  // The paragraphs follow each other without a space in the text content, hence "Days12" and
  // "Stars15".
  await expect.element(details).toHaveTextContent('9 Days12 Thoughts 1 Stars15 / 72 XP');
});
