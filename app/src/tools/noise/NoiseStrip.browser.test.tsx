/*
 * Checks that noise which is started again after its fade goes on in the same audio context, and
 * that removing the card closes that context. A subclass of `AudioContext` records what is opened,
 * and fake timers step through the fade of 500 ms.
 */
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import NoiseStrip from './NoiseStrip';

test('noise that is started again right after its fade plays on until its card is removed', async () => {
  const opened: AudioContext[] = [];
  vi.stubGlobal(
    'AudioContext',
    class extends AudioContext {
      constructor() {
        super();
        opened.push(this);
      }
    },
  );
  const playSound = Object.assign(vi.fn(), { stopAll: vi.fn() });
  const card = await render(<NoiseStrip playSound={playSound} />);
  const noise = page.getByRole('button', { name: 'Brown Noise' });
  await noise.click();
  await expect.element(noise).toHaveTextContent('Muting...');

  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  await noise.click();
  vi.advanceTimersByTime(400);
  // A second press during the fade must neither restart the fade nor end the noise started next.
  await noise.click();
  // This reaches 500 ms. A fade begun anew by the second press would last until 900 ms.
  vi.advanceTimersByTime(100);
  await expect.element(noise).toHaveTextContent('Brain Mute');
  await noise.click();
  // From 500 to 1100 ms, so a timeout left by the second press would fire here and suspend the new
  // noise.
  vi.advanceTimersByTime(600);
  await expect.element(noise).toHaveTextContent('Muting...');
  await expect.poll(() => opened.map(({ state }) => state)).toEqual(['running']);

  vi.useRealTimers();
  await card.unmount();
  await expect.poll(() => opened[0]?.state).toBe('closed');
  vi.unstubAllGlobals();
});
