/*
 * Checks the mascot's picture in a real browser: its gradients, its markup, its fallback face and
 * its movement. Motion is tested through positions on the screen and through the browser's
 * emulated preference for reduced motion, not through the component's internals.
 */
import { expect, test, vi } from 'vitest';
import { cdp, page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { NubbletAvatar } from './NubbletAvatar';
import { NUBBLET_BODY, NUBBLET_SVG } from './nubbletPicture';

test('each avatar has gradients of its own, which stay when another avatar is removed', async () => {
  const show = (...labels: string[]) =>
    labels.map((label) => <NubbletAvatar key={label} label={label} animated={false} />);
  const { rerender } = await render(show('one', 'two'));
  const ids = [...document.querySelectorAll('linearGradient')].map(({ id }) => id);
  // Each avatar brings 64 gradients, so two of them need 128 different ids. With shared ids,
  // removing one avatar could take away the gradients that the other one paints with.
  expect(new Set(ids).size).toBe(128);

  await rerender(show('two'));
  // The slice turns "url(#a)" into "a", so that the strokes can be compared with the gradient ids.
  const strokes = [...getPicture('two').querySelectorAll('.rainbow-base path')].map((segment) =>
    segment.getAttribute('stroke')?.slice('url(#'.length, -1),
  );
  expect(strokes).toEqual(ids.slice(64));
  expect(strokes).toEqual([...document.querySelectorAll('linearGradient')].map(({ id }) => id));
});

test.each([
  ['the whole picture', NUBBLET_SVG, 2],
  ['the thread alone', NUBBLET_BODY, 0],
])('%s is valid markup', (_what, markup, eyes) => {
  const picture = new DOMParser().parseFromString(markup, 'image/svg+xml');
  expect(picture.querySelector('parsererror')).toBeNull();
  expect(picture.querySelectorAll('.nubblet-eye-open')).toHaveLength(eyes);
});

test('an unknown mood shows the neutral face', async () => {
  // Plain objects inherit a property named "constructor", so a careless lookup by mood would find
  // something instead of falling back to neutral.
  await render(<NubbletAvatar label="Nubblet" expression="constructor" animated={false} />);
  const picture = getPicture('Nubblet');
  expect(picture).toHaveClass('nubblet-neutral');
  expect(picture).not.toHaveClass('nubblet-constructor');
  expect(picture.querySelector('.nubblet-eyes')).toHaveAttribute('stroke-width', '7');
});

test('a still avatar has no animations', async () => {
  const ask = vi.spyOn(window, 'matchMedia');
  await render(<NubbletAvatar label="Nubblet" expression="sleepy" animated={false} />);
  const picture = getPicture('Nubblet');
  // Animations written as SVG elements are not reported by getAnimations, so both kinds are
  // checked.
  expect(picture.querySelector('animate')).toBeNull();
  expect(picture.getAnimations({ subtree: true })).toEqual([]);
  // A still avatar has no need to know the motion preference.
  expect(ask).not.toHaveBeenCalled();
});

test('the avatar moves, but not if the user prefers reduced motion', async () => {
  const prefer = (value: string) =>
    cdp().send('Emulation.setEmulatedMedia', {
      features: [{ name: 'prefers-reduced-motion', value }],
    });
  // The preference is set before rendering, so that the places measured below are those at rest.
  await prefer('reduce');
  await render(<NubbletAvatar label="Nubblet" />);
  const picture = getPicture('Nubblet');
  const getPlace = (part: string) => {
    const { x, y } = picture.querySelector(part)?.getBoundingClientRect() ?? {};
    return [x, y];
  };
  const thread = getPlace('.rainbow-base');
  const face = getPlace('.nubblet-face');

  await prefer('');
  await expect.poll(() => getPlace('.rainbow-base')).not.toEqual(thread);
  await expect.poll(() => getPlace('.nubblet-face')).not.toEqual(face);

  // The parts must return to exactly these places, not just stop where they are.
  await prefer('reduce');
  await expect.poll(() => getPlace('.rainbow-base')).toEqual(thread);
  await expect.poll(() => getPlace('.nubblet-face')).toEqual(face);
  // The emulated preference outlasts the test, so it is reset at the end.
  await prefer('');
});

function getPicture(name: string) {
  return page.getByRole('img', { name }).element() as SVGSVGElement;
}
