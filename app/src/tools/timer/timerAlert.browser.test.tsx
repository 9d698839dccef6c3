/*
 * Checks in a real browser that alerts pass through storage correctly and that displays follow it.
 * Posting writes a claim with the id of the run and then the alert itself. The claim outlives the
 * alert, which keeps a second window from announcing the same end.
 */
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { NOW } from '../../../../tests/moment';
import { openSecondWindow } from '../../../../tests/page/secondWindow';
import { clearTimerAlert, postTimerAlert, readTimerAlert } from './timerAlert';
import { useTimerAlert } from './useTimerAlert';
import { useTimerStatus } from './useTimerStatus';

const ALERT = { id: 5, mode: 'focus', strong: false, actualSeconds: 1500 } as const;

test('an alert is posted once, and is only cleared by its own id', () => {
  expect([postTimerAlert(ALERT), postTimerAlert(ALERT)]).toEqual([true, false]);
  clearTimerAlert(4);
  expect(readTimerAlert()).toEqual(ALERT);
  clearTimerAlert(5);
  expect(readTimerAlert()).toBeNull();
  // Clearing removes the alert but not the claim, so the same id is still refused.
  expect(postTimerAlert(ALERT)).toBe(false);
});

test('an alert that could not be stored can be posted again', () => {
  // Leaves 5 as the claim, which the failed post of 6 must put back.
  postTimerAlert(ALERT);
  const setItem = Storage.prototype.setItem;
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(function (
    this: Storage,
    key,
    text,
  ) {
    // Only the alert key fails. The claim is written first and succeeds, so the test reaches the
    // step that takes it back.
    if (key === 'nefo-timer-alert') throw new Error('full');
    setItem.call(this, key, text);
  });
  expect(() => postTimerAlert({ ...ALERT, id: 6 })).toThrow('full');
  full.mockRestore();
  expect(postTimerAlert({ ...ALERT, id: 6 })).toBe(true);
});

// A stored null, broken JSON, an alert without an id and one with an unknown mode.
test.each(['null', '{"id":5', '{"mode":"focus"}', '{"id":5,"mode":"nap"}'])(
  '%s is not a valid alert',
  (text) => {
    localStorage.setItem('nefo-timer-alert', text);
    expect(readTimerAlert()).toBeNull();
  },
);

test('a screen that only shows the timer follows changes of other windows and the clock', async () => {
  await render(<Indicator />);
  await expect.element(page.getByText('idle 25:00')).toBeVisible();

  const { localStorage: other } = openSecondWindow();
  // The 90.9 seconds left show as 01:31, so the display rounds up. A minute later, 30.9 show as
  // 00:31.
  other.setItem('nefo-timer-endtime', String(NOW.getTime() + 90_900));
  other.setItem('nefo-timer-active', 'true');
  await expect.element(page.getByText('running 01:31')).toBeVisible();
  vi.setSystemTime(NOW.getTime() + 60_000);
  await expect.element(page.getByText('running 00:31')).toBeVisible();
  other.setItem('nefo-timer-alert', JSON.stringify(ALERT));
  await expect.element(page.getByText(/^running 00:.. focus$/)).toBeVisible();
});

function Indicator() {
  const { state, formatted } = useTimerStatus();
  return <p>{[state, formatted, useTimerAlert()?.mode].join(' ')}</p>;
}
