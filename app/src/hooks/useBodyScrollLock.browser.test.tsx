import { beforeEach, expect, test } from 'vitest';
import { render } from 'vitest-browser-react';
import { useBodyScrollLock } from './useBodyScrollLock';

function Overlays({ first, second }: { first: boolean; second: boolean }) {
  useBodyScrollLock(first);
  useBodyScrollLock(second);
  return <div style={{ height: 5000 }} />;
}

beforeEach(() => () => document.body.removeAttribute('style'));

test.each([
  ['the first', { first: false, second: true }],
  ['the second', { first: true, second: false }],
])('the page scrolls again once both overlays are closed, %s first', async (_, oneLeft) => {
  document.body.style.overflow = 'clip';
  const { rerender } = await render(<Overlays first={false} second={false} />);
  window.scrollTo(0, 700);

  await rerender(<Overlays first second />);
  await rerender(<Overlays {...oneLeft} />);
  expect(document.body.style.overflow).toBe('hidden');
  window.scrollTo(0, 100);

  await rerender(<Overlays first={false} second={false} />);
  await expect.poll(() => document.body.style.overflow).toBe('clip');
  expect(document.documentElement.style.overflow).toBe('');
  expect(window.scrollY).toBe(700);
});
