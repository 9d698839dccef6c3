/*
 * Tests the level-up card in a real browser: how long the confetti lasts, which quotation the card
 * keeps, and that reduced motion leaves the canvas blank.
 */
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { cdp, page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { drawn } from '../../../../tests/page/drawn';
import LevelUp from './LevelUp';

const canvas = () => document.querySelector('canvas');
/**
 * True once any byte of the canvas is not zero. Without a canvas it is undefined, so `toBe(false)`
 * below also proves that a canvas is there.
 */
const hasDots = () => {
  const { width = 0, height = 0 } = canvas() ?? {};
  const pixels = canvas()?.getContext('2d')?.getImageData(0, 0, width, height).data;
  return pixels?.some(Boolean);
};

test('the confetti ends by itself, and the card with its quotation stays until it is closed', async () => {
  // Only timeouts are faked, so animation frames still run and dots get drawn.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const chance = vi.spyOn(Math, 'random').mockReturnValue(0);
  const { rerender } = await render(<LevelUp reached={{ level: 3 }} />);
  const quotation = () => document.querySelector('blockquote')?.textContent;
  const first = quotation();
  expect(first).toMatch(/^“.+”$/);
  await vi.waitUntil(hasDots);
  await act(() => vi.advanceTimersByTimeAsync(3000));
  expect(canvas()).toBeNull();

  // Another random value would pick another quotation if the card chose again at the next level.
  chance.mockReturnValue(0.99);
  await rerender(<LevelUp reached={{ level: 4 }} />);
  vi.useRealTimers();
  await expect.element(page.getByText('Congratulations on reaching Lv.4')).toBeVisible();
  expect(quotation()).toBe(first);
  expect(canvas()).not.toBeNull();
  await page.getByRole('button', { name: 'Keep that momentum going!' }).click();
  expect(quotation()).toBeUndefined();
  // The same level in a new object opens the closed card again.
  await rerender(<LevelUp reached={{ level: 4 }} />);
  expect(quotation()).toBeDefined();
});

test('with reduced motion there is no confetti', async () => {
  const media = (value: string) =>
    cdp().send('Emulation.setEmulatedMedia', {
      features: [{ name: 'prefers-reduced-motion', value }],
    });
  await media('reduce');
  await render(<LevelUp reached={{ level: 3 }} />);
  await drawn();
  expect(hasDots()).toBe(false);
  await media('');
});
