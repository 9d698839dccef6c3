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

test('a bar that is closed half-way through its opening shrinks from there', async () => {
  const { rerender } = await render(<Bar open={false} />);
  const bar = page.getByRole('toolbar').element() as HTMLElement;
  const [animation, frame] = [() => bar.getAnimations()[0] as Animation, requestAnimationFrame];
  await new Promise(frame);
  expect(bar.getAnimations()).toEqual([]);

  await rerender(<Bar open />);
  animation().pause();
  animation().currentTime = 0;
  expect(bar.offsetHeight).toBe(100);
  animation().currentTime = 60;
  const halfWay = bar.offsetHeight;
  expect(halfWay).toBeGreaterThan(100);

  await rerender(<Bar open={false} />);
  animation().pause();
  animation().currentTime = 0;
  expect(bar.offsetHeight).toBe(halfWay);
  animation().finish();
  await expect.poll(() => bar.offsetHeight).toBe(100);
});
