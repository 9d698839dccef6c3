/*
 * Opens two overlays in one component and closes them in either order, checking that the styles
 * hold until the last one closes and that the former ones then return.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { render } from 'vitest-browser-react';
import { useBodyScrollLock } from './useBodyScrollLock';

function Overlays({ first, second }: { first: boolean; second: boolean }) {
  useBodyScrollLock(first);
  useBodyScrollLock(second);
  return <div style={{ height: 5000 }} />;
}

// The returned function runs after each test.
beforeEach(() => () => {
  document.body.removeAttribute('style');
  vi.restoreAllMocks();
});

test.each([
  ['the first', 'Chrome', { first: false, second: true }],
  ['the second', 'Chrome', { first: true, second: false }],
  ['the first', 'iPhone', { first: false, second: true }],
])(
  'the page scrolls again once both overlays are closed, %s first, on %s',
  async (_, device, oneLeft) => {
    vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(device);
    // A value other than the default shows that the former style is restored, not merely removed.
    document.body.style.overflow = 'clip';
    const { rerender } = await render(<Overlays first={false} second={false} />);
    window.scrollTo(0, 700);

    await rerender(<Overlays first second />);
    await rerender(<Overlays {...oneLeft} />);
    // Except on the iPhone, the lock is set only after a paint, hence the polling.
    await expect.poll(() => document.body.style.overflow).toBe('hidden');
    expect(document.body.style.position).toBe(device === 'iPhone' ? 'fixed' : '');
    // Moves away from 700, so that the last check proves a return to the position saved at the
    // first lock.
    window.scrollTo(0, 100);

    await rerender(<Overlays first={false} second={false} />);
    await expect.poll(() => document.body.style.overflow).toBe('clip');
    expect(document.documentElement.style.overflow).toBe('');
    expect(window.scrollY).toBe(700);
  },
);
