/*
 * Checks in a real browser that reversing a running height animation starts from the height on
 * screen. The test sets the time of each animation by hand and so does not depend on the clock.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { useAnimatedHeight } from './useAnimatedHeight';

function Bar({ open }: { open: boolean }) {
  return (
    <div ref={useAnimatedHeight(open)} role="toolbar">
      <div style={{ height: open ? 300 : 100 }} />
    </div>
  );
}

test('a bar that is closed while it opens shrinks from its present height', async () => {
  // So slow that the test sees the middle of the movement even on a busy machine.
  const theme = document.documentElement.style;
  theme.setProperty('--motion-enter', '60s');
  theme.setProperty('--motion-leave', '60s');
  const { rerender } = await render(<Bar open={false} />);
  const bar = page.getByRole('toolbar').element() as HTMLElement;
  // Looked up at each call, since every change of `open` starts a new animation.
  const animation = () => bar.getAnimations()[0] as Animation;
  // The first measurement comes with the first frame.
  for (const _frame of [1, 2]) await new Promise(requestAnimationFrame);
  // Mounting alone must not animate.
  expect(bar.getAnimations()).toEqual([]);

  await rerender(<Bar open />);
  animation().currentTime = 0;
  expect(bar.offsetHeight).toBe(100);
  // A sixth of the 60 seconds, enough for the height to have left 100.
  animation().currentTime = 10_000;
  const halfWay = bar.offsetHeight;
  expect(halfWay).toBeGreaterThan(100);

  await rerender(<Bar open={false} />);
  animation().currentTime = 0;
  // A precision of -1 allows a difference of less than 5 pixels, which leaves room for rounding.
  expect(bar.offsetHeight).toBeCloseTo(halfWay, -1);
  animation().finish();
  expect(bar.offsetHeight).toBe(100);
  // Removes the slow durations from the root element, which outlives this test.
  theme.cssText = '';
});
