import { expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { installInputModalityTracking } from './installInputModalityTracking';

test('the root tells whether the user came by keyboard', async () => {
  const stop = installInputModalityTracking();
  const input = () => document.documentElement.dataset.focusInput;
  await userEvent.keyboard('x{Control>}{Home}{/Control}');
  expect(input()).toBe('pointer');
  await userEvent.keyboard('{Home}');
  expect(input()).toBe('keyboard');
  await userEvent.click(document.body);
  expect(input()).toBe('pointer');
  stop();
  expect(input()).toBeUndefined();
});
