/*
 * Checks how an overlay enters, leaves and gives back the focus, with real animations in a
 * browser. The tests steer a small page through its `preview` property: an id opens the overlay,
 * null closes it. Because a movement lasts a minute, they set its time or finish it by hand and
 * then read the computed style, the focus and the body's scroll lock.
 */
import { StrictMode, useRef } from 'react';
import { expect, test } from 'vitest';
import { cdp, page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { usePresenceTransition } from './usePresenceTransition';

// So slow that the test sees the middle of the movement even on a busy machine.
const LONG = 60_000;

function Page({ preview }: { preview: string | null }) {
  const list = useRef<HTMLDivElement>(null);
  const { renderedId, overlayRef } = usePresenceTransition(preview, () => list.current, {
    enterDuration: LONG,
    exitDuration: LONG,
  });
  return (
    <div ref={list}>
      <button type="button">Open</button>
      {renderedId && (
        <div ref={overlayRef} role="dialog" aria-label={renderedId}>
          {/* biome-ignore lint/a11y/noAutofocus: previews focus their field. */}
          <input autoFocus />
        </div>
      )}
    </div>
  );
}

const overlay = page.getByRole('dialog');
const opacity = () => Number(getComputedStyle(overlay.element()).opacity);
/**
 * Looked up anew at each call, because the hook starts another animation for each change of
 * direction.
 */
const animation = () => overlay.element().getAnimations().at(-1) as Animation;

test('an overlay that is reopened while it fades out continues from its present state', async () => {
  const { rerender } = await render(<Page preview="card" />, { wrapper: StrictMode });
  animation().finish();
  await rerender(<Page preview={null} />);
  // The easing needn't give exactly 0.5 at half the time, hence the wide range below.
  animation().currentTime = LONG / 2;
  const halfWay = opacity();
  expect(halfWay).toBeGreaterThan(0.1);
  expect(halfWay).toBeLessThan(0.9);

  await rerender(<Page preview="card" />);
  // Back at its first frame, the new animation must show the opacity at which the fade was
  // interrupted. The few milliseconds between the two readings hardly count in 60 seconds.
  animation().currentTime = 0;
  expect(opacity()).toBeCloseTo(halfWay, 2);
  expect(overlay.element().getAnimations()).toHaveLength(1);
});

test('an overlay fades out before it is removed, and the focus returns to its container', async () => {
  const { rerender } = await render(<Page preview={null} />);
  await page.getByRole('button').click();
  // The hook notes the focused button before it renders the overlay. Afterwards, the field with
  // `autoFocus` would be noted instead.
  await rerender(<Page preview="card" />);
  await expect.element(page.getByRole('textbox')).toHaveFocus();
  await expect.element(document.body).toHaveStyle({ overflow: 'hidden' });

  await rerender(<Page preview={null} />);
  animation().finish();
  await expect.element(overlay).not.toBeInTheDocument();
  await expect.element(page.getByRole('button')).toHaveFocus();
  await expect.element(document.body).not.toHaveStyle({ overflow: 'hidden' });
});

test('with reduced motion an overlay appears and disappears at once', async () => {
  const media = (value: string) =>
    cdp().send('Emulation.setEmulatedMedia', {
      features: [{ name: 'prefers-reduced-motion', value }],
    });
  // Has to come before the render, since the hook reads the preference when it starts an
  // animation.
  await media('reduce');
  const { rerender } = await render(<Page preview="card" />);
  expect(animation().effect?.getTiming().duration).toBe(0);
  expect(opacity()).toBe(1);
  await rerender(<Page preview={null} />);
  await expect.element(overlay).not.toBeInTheDocument();
  await media('');
});
