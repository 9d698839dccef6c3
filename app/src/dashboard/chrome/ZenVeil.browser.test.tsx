/*
 * Puts one card above a long empty stretch, turns zen mode on far below it, and then looks for the
 * exit button.
 */
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { DEFAULT_LAYOUT } from '../../records/layout/defaultLayout';
import ZenVeil from './ZenVeil';

const onExit = vi.fn();

function Screen({ isZen }: { isZen: boolean }) {
  return (
    <>
      <div data-dashboard-card="timer" className="h-50" />
      <div className="h-1000" />
      <p className="fixed top-30 left-30">In the corner</p>
      <p className="fixed top-30 left-60">Beside it</p>
      <ZenVeil isZen={isZen} shownLayout={DEFAULT_LAYOUT} onExit={onExit} />
    </>
  );
}

test('zen mode scrolls to a visible card, and a button in the corner ends it', async () => {
  const screen = await render(<Screen isZen={false} />);
  window.scrollTo(0, 3000);
  await screen.rerender(<Screen isZen />);
  // Checked without polling, so the jump to the card must be done once the render has settled.
  expect(window.scrollY).toBe(0);

  const exit = page.getByRole('button', { name: 'Exit Zen Mode' });
  const opacity = () => getComputedStyle(exit.element()).opacity;
  // Both texts begin 120 pixels from the top, but 240 and 120 from the left, so the corner's edge
  // must lie between them.
  await page.getByText('Beside it').hover();
  await expect.poll(opacity).toBe('0');
  await page.getByText('In the corner').hover();
  await expect.poll(opacity).toBe('1');
  await exit.click();
  expect(onExit).toHaveBeenCalledOnce();
});
