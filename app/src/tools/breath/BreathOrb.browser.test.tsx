/*
 * Renders the orb in a browser and follows the words in the status element, the tones passed to a
 * mocked playSound, and the running scale transitions. Tests that have to get past a step fake the
 * timers and advance them by hand. They then wait for the words to change, as React renders only
 * after the timer has fired.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { cdp, page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import BreathOrb from './BreathOrb';

const orb = page.getByRole('button', { name: 'Breathing Orb' });
const words = page.getByRole('status');
const openPicker = () => page.getByRole('button', { name: 'Switch Mode' }).click();

async function show() {
  // stopAll is a property of the function itself, so a bare mock would not do.
  const playSound = Object.assign(vi.fn(), { stopAll: vi.fn() });
  const { container } = await render(<BreathOrb playSound={playSound} />);
  const heard = () => playSound.mock.calls.filter(([name]) => name !== 'click');
  const movements = () => container.getAnimations({ subtree: true }).filter(isScaling);
  return { playSound, heard, movements };
}

/**
 * The words also scale when they enter, but on a p element. Asking for a span leaves the movement
 * of the orb.
 */
const isScaling = (animation: Animation) =>
  animation instanceof CSSTransition &&
  animation.transitionProperty === 'scale' &&
  (animation.effect as KeyframeEffect).target instanceof HTMLSpanElement;

afterEach(() => {
  vi.useRealTimers();
});

test('the orb, its words and its tones keep the pace of the chosen pattern', async () => {
  const { heard, movements } = await show();
  await openPicker();
  await page.getByRole('button', { name: 'Phys. Sigh' }).click();
  expect(heard()).toEqual([]);

  // performance is faked too, since this test compares how far the movement has come with the time
  // that was advanced.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] });
  await orb.click();
  const round = [
    { text: 'Inhale', seconds: 2, tone: 'breathIn', scale: '1.2' },
    { text: 'Inhale', seconds: 1, tone: 'breathInShort', scale: '1.35' },
    { text: 'Exhale', seconds: 6, tone: 'breathOut', scale: '0.7' },
  ];
  // Two rounds of 2 + 1 + 6 seconds, so that the change from the last step back to the first is
  // covered.
  for (const { text, seconds, tone, scale } of [...round, ...round]) {
    await expect.element(words).toHaveTextContent(`${text}${seconds}s`);
    await expect.poll(() => heard().at(-1)).toEqual([tone, 1, seconds]);
    const [movement] = movements() as [Animation];
    const effect = movement.effect as KeyframeEffect;
    expect(effect.getTiming().duration).toBe(seconds * 1000);
    expect(effect.getKeyframes().at(-1)?.scale).toBe(scale);
    // Stops in the middle of the step, which for the long breath out is at 3000 ms.
    vi.advanceTimersByTime(seconds * 500);
    // The orb moves in small steps several times a second, so it may be up to one step behind.
    expect(Math.abs(Number(movement.currentTime) - seconds * 500)).toBeLessThan(200);
    vi.advanceTimersByTime(seconds * 500);
  }
});

test('a press stops the orb and its tones, and the next press starts again at the first step', async () => {
  const { playSound, heard } = await show();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  await orb.click();
  await expect.element(words).toHaveTextContent('Inhale');
  vi.advanceTimersByTime(4000);
  await expect.element(words).toHaveTextContent('Hold');
  await orb.click();
  await expect.element(words).toHaveTextContent('Box Focus');
  expect(playSound.stopAll).toHaveBeenCalledOnce();
  vi.advanceTimersByTime(60_000);
  // The one tone is that of the first breath in. Hold adds none, and neither does a minute after
  // the stop.
  expect(heard()).toHaveLength(1);
  await orb.click();
  await expect.element(words).toHaveTextContent('Inhale');
});

test('in a hidden tab the orb stops in silence, and starts a new round when the tab is shown', async () => {
  const { playSound, heard } = await show();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  await orb.click();
  await expect.element(words).toHaveTextContent('Inhale');
  vi.advanceTimersByTime(4000);
  await expect.element(words).toHaveTextContent('Hold');

  // The tab is not really hidden: the getter is replaced, and the event that a browser would send
  // is dispatched by hand.
  const isHidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  document.dispatchEvent(new Event('visibilitychange'));
  await expect.poll(() => playSound.stopAll).toHaveBeenCalledOnce();
  vi.advanceTimersByTime(60_000);
  expect(heard()).toHaveLength(1);

  isHidden.mockRestore();
  document.dispatchEvent(new Event('visibilitychange'));
  await expect.element(words).toHaveTextContent('Inhale');
  // The second tone belongs to the new breath in, so the round did not go on from Hold.
  expect(heard()).toHaveLength(2);
});

test('the list of patterns can be closed without a choice, which focuses the orb again', async () => {
  const { playSound } = await show();
  const current = page.getByRole('button', { name: 'Box Focus' });
  for (const close of [
    () => userEvent.keyboard('{Escape}'),
    () => page.getByRole('button', { name: 'Close' }).click(),
    () => page.getByText('Switch Mode').click(),
  ]) {
    await openPicker();
    // The pattern in use takes the focus on opening, so each way of closing has to hand it back.
    await expect.element(current).toHaveFocus();
    await close();
    await expect.element(current).not.toBeInTheDocument();
    await expect.element(orb).toHaveFocus();
  }
  expect(playSound).not.toHaveBeenCalled();
});

test('with reduced motion the orb stands still while its words go on', async () => {
  const prefer = (value: string) =>
    cdp().send('Emulation.setEmulatedMedia', {
      features: [{ name: 'prefers-reduced-motion', value }],
    });
  await prefer('reduce');
  const { movements } = await show();
  await orb.click();
  await expect.element(words).toHaveTextContent('Inhale4s');
  // At this step the orb would otherwise grow, so the empty list means that it has no transition.
  expect(movements()).toEqual([]);
  // The setting belongs to the browser page and outlasts the render, so it is taken back.
  await prefer('');
});
