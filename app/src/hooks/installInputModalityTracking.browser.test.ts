/*
 * Drives real key presses and clicks, and checks both the root's mark and the outline that the
 * button really gets.
 */
import { expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { installInputModalityTracking } from './installInputModalityTracking';

test('the root says whether the keyboard is used, and only then a moved focus has a ring', async () => {
  const stop = installInputModalityTracking();
  const button = document.body.appendChild(document.createElement('button'));
  const hasRing = () => getComputedStyle(button).outlineStyle !== 'none';
  button.focus();
  expect(hasRing()).toBe(false);
  const input = () => document.documentElement.dataset.focusInput;
  // Neither key counts as navigation: x is a letter, and Home is pressed with Control held.
  await userEvent.keyboard('x{Control>}{Home}{/Control}');
  expect(input()).toBe('pointer');
  await userEvent.keyboard('{Home}');
  expect(input()).toBe('keyboard');
  // The button had focus all along, so the change of input alone must bring its ring back.
  expect(hasRing()).toBe(true);
  await userEvent.click(document.body);
  expect(input()).toBe('pointer');
  button.remove();
  stop();
  expect(input()).toBeUndefined();
});
