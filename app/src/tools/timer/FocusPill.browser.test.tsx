/*
 * Runs the focus timer in a real browser and checks what the user sees, what is stored and which
 * sounds and calls are made. Several timers on one page, or a second window's storage, play the
 * part of other windows, as a run is shared through `localStorage`. Time passes by setting the
 * clock relative to `NOW`, which is 10:24 in the displayed times. Values that should apply from
 * the start are stored before the timer is rendered.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { NOW } from '../../../../tests/moment';
import { finger } from '../../../../tests/page/finger';
import { mouse } from '../../../../tests/page/mouse';
import { openSecondWindow } from '../../../../tests/page/secondWindow';
import { createFakeShell } from '../../bridge/fakeShell';
import FocusPill, { type FocusPillProps } from './FocusPill';

/**
 * A missing key and a stored null both read as null, so the checks for null do not tell them
 * apart.
 */
const stored = (name: string) => JSON.parse(localStorage.getItem(`nefo-timer-${name}`) ?? 'null');
const store = (name: string, value: unknown) =>
  localStorage.setItem(`nefo-timer-${name}`, JSON.stringify(value));

/**
 * Each call makes its own mocks, so sounds can be traced to one timer. Given props come last and
 * replace the defaults.
 */
function createTimer(props: Partial<FocusPillProps> = {}) {
  const playSound = Object.assign(vi.fn(), { stopAll: vi.fn() });
  const onZenToggle = vi.fn();
  const heard = () => playSound.mock.calls.map(([name]) => name);
  return {
    element: <FocusPill playSound={playSound} onZenToggle={onZenToggle} {...props} />,
    heard,
    onZenToggle,
  };
}

/** Moves the clock on. The timer checks it at once, as when the window is used again after a sleep. */
function passMinutes(minutes: number) {
  // The time is counted from `NOW`, not from the last call: 10 and then 30 ends at 30 minutes, not
  // 40. Without fake timers, this changes only the date, while timeouts and intervals keep running
  // in real time.
  vi.setSystemTime(NOW.getTime() + minutes * 60_000);
  window.dispatchEvent(new Event('focus'));
}

const button = (name: string) => page.getByRole('button', { name });
/**
 * A locator is looked up anew at each use, so it still works after the editor has replaced the
 * display and closed again.
 */
const display = button('Set focus duration');

test('the end of a run is announced by one window, shown in all and can be confirmed in any', async () => {
  // The bridge has to be in place before the timers are rendered and the run ends, so that the
  // notification lands in `shell.calls`.
  const shell = createFakeShell();
  vi.stubGlobal('desktopBridge', shell.bridge);
  const windows = [createTimer(), createTimer()];
  await render(windows.map(({ element }, index) => <div key={String(index)}>{element}</div>));

  await button('Start Focus').first().click();
  expect(windows[0]?.onZenToggle).toHaveBeenLastCalledWith(true);
  await expect.element(button('Pause').nth(1)).toBeVisible();
  await expect.poll(() => document.title).toBe('25:00 - Focus');
  passMinutes(25);

  await expect.poll(() => page.getByText('Actual focus time · 25:00').elements().length).toBe(2);
  // The sounds of both timers are put together, since it does not matter which one announces. A
  // single 'complete' proves that the other stayed silent.
  expect(windows.flatMap(({ heard }) => heard()).sort()).toEqual(['click', 'complete']);
  // A start at 10:24 plus 25 minutes gives 10:49. The pattern uses `\s` because the space before
  // AM can be a special one, depending on the browser's language data.
  expect(shell.calls).toEqual([
    [
      'desktop:notify-timer-complete',
      {
        title: 'Focus Done',
        body: expect.stringMatching(/^Focus ended! Take a break ☕️ 10:49:00\sAM$/),
        requireInteraction: false,
      },
    ],
  ]);
  // The finished run had 1500 seconds. Afterwards the stored length is 1800, or 30 minutes.
  expect([stored('active'), stored('endtime'), stored('session-duration')]).toEqual([
    false,
    null,
    1800,
  ]);

  // The run was started in the first timer and is confirmed in the second, after which neither may
  // show the alert.
  await button('Confirm').nth(1).click();
  await expect.element(page.getByRole('status')).not.toBeInTheDocument();
  expect(document.title).toBe('Tavrin');
});

test('a strong alert rings until it is confirmed in any window', async () => {
  // Only the date and intervals are faked, so the ringing can be advanced by hand. Timeouts stay
  // real, as the waiting checks would otherwise risk standing still.
  vi.useFakeTimers({ now: NOW, toFake: ['Date', 'setInterval', 'clearInterval'] });
  const { element, heard } = createTimer({ soundIntensity: 1 });
  await render(element);
  await button('Start Focus').click();
  passMinutes(25);
  await expect.element(button('Confirm')).toBeVisible();
  vi.advanceTimersByTime(5000);
  expect(heard()).toEqual(['click', 'bell', 'bell', 'bell']);

  // A window gets no storage event for its own writes, so the confirmation has to be written by
  // another one.
  openSecondWindow().localStorage.setItem('nefo-timer-alert', 'null');
  await expect.element(button('Confirm')).not.toBeInTheDocument();
  vi.advanceTimersByTime(5000);
  // Still the click and three bells: five more seconds have added no sound.
  expect(heard()).toHaveLength(4);
});

test('a run goes on without a window, and one that ended meanwhile is dropped without an alert', async () => {
  const first = createTimer();
  const screen = await render(first.element);
  await button('Start Focus').click();
  await screen.unmount();

  passMinutes(10);
  // Unmounting puts the plain title back, although the stored run goes on.
  expect(document.title).toBe('Tavrin');
  const second = createTimer();
  const again = await render(second.element);
  await expect.element(button('Pause')).toBeVisible();
  await expect.poll(() => document.title).toBe('15:00 - Focus');
  await again.unmount();

  // This is 30 minutes after the start, so the run of 25 ended while no timer was shown. The next
  // one finds neither an end time nor an alert.
  passMinutes(30);
  await render(createTimer().element);
  await expect.element(button('Start Focus')).toBeVisible();
  expect([stored('endtime'), stored('alert')]).toEqual([null, null]);
});

// Each row holds what the other window writes, the button expected afterwards, the sounds and the
// last zen value. In the first row the session is left in place, so this window still announces
// the end. In the last row the session is gone, and a second announcement would be wrong.
test.each([
  ['a new window has dropped', { endtime: null }, 'Confirm', ['click', 'complete'], false],
  [
    'another window has paused',
    { session: { runningSince: null }, endtime: null, 'paused-left': 900, active: false },
    'Resume focus',
    ['click'],
    true,
  ],
  [
    'another window has announced',
    { session: null, endtime: null, active: false },
    'Start Focus',
    ['click'],
    false,
  ],
])('a suspended window finds a run that %s', async (_change, changes, shown, sounds, isZen) => {
  const { element, heard, onZenToggle } = createTimer();
  await render(element);
  await button('Start Focus').click();
  // One minute past the end of the run. Unlike in `passMinutes`, no focus event asks the timer to
  // check the clock before the other window's changes are written.
  vi.setSystemTime(NOW.getTime() + 26 * 60_000);
  const { localStorage: other } = openSecondWindow();
  for (const [name, value] of Object.entries(changes)) {
    other.setItem(`nefo-timer-${name}`, JSON.stringify(value));
  }
  await expect.element(button(shown)).toBeVisible();
  expect(heard()).toEqual(sounds);
  expect(onZenToggle).toHaveBeenLastCalledWith(isZen);
});

test('the next run can be typed as a length or as an end time', async () => {
  // With the clock hidden, the display shows the length, which the checks below read.
  store('show-clock', false);
  await render(createTimer({ clockStyle: 'digital' }).element);
  await display.click();
  await expect.element(page.getByRole('spinbutton')).toHaveFocus();
  // The field is focused and its old value selected, so 35 replaces it instead of being added to
  // it.
  await userEvent.keyboard('35{Enter}');
  await expect.element(display).toHaveFocus();
  await expect.element(display).toHaveTextContent('35:00');

  await display.click();
  // Escape drops the typed 50, and the length accepted before remains.
  await userEvent.keyboard('50{Escape}');
  await expect.element(display).toHaveTextContent('35:00');

  await display.click();
  await page.getByRole('radio', { name: 'Until' }).click();
  const end = page.getByRole('textbox', { name: 'End time' });
  // This text gives no valid choice, so the start button is blocked. From 10:24, the 1100 typed
  // next is 36 minutes away.
  await end.fill('930');
  await expect.element(button('Start Focus')).toBeDisabled();
  await end.fill('1100');
  await expect.element(page.getByText('About 36min')).toBeVisible();
  await button('Start Focus').click();
  await expect.element(button('Pause')).toBeVisible();
  expect(stored('endtime')).toBe(Date.parse('2026-09-18T11:00:00+02:00'));
  expect(stored('session').kind).toBe('until');
});

test('opening and leaving the editor without a change keeps a paused run', async () => {
  await render(createTimer({ clockStyle: 'digital' }).element);
  await button('Start Focus').click();
  passMinutes(10);
  await button('Pause').click();
  await display.click();
  // Focusing by script leaves the editor without pressing the button, so the mode does not change.
  // The run keeps its 25 - 10 = 15 minutes, stored as 900 seconds.
  await button('Switch to break mode').element().focus();
  await expect.element(button('Resume focus')).toBeVisible();
  expect(stored('paused-left')).toBe(900);
});

test.each([
  ['the mouse', mouse],
  ['a finger', finger],
])('%s that holds the time and drags changes the length', async (_pointer, pointer) => {
  store('show-clock', false);
  await render(createTimer({ clockStyle: 'digital' }).element);
  const { left, top, width, height } = display.element().getBoundingClientRect();
  const [x, y] = [left + width / 2, top + height / 2];

  // A press that moves 12 pixels without being held must leave the length at 1500 seconds.
  await pointer.press(x, y);
  await pointer.move(x + 12, y);
  await pointer.lift(x + 12, y);
  expect(stored('session-duration')).toBe(1500);
  await userEvent.keyboard('{Escape}');

  await pointer.press(x, y);
  // The text in minutes shows that the hold has been recognised. Moving before that would repeat
  // the short press above.
  await expect.element(display).toHaveTextContent('25m');
  await pointer.move(x + 80, y);
  await expect.element(display).toHaveTextContent('35m');
  await pointer.lift(x + 80, y);
  await expect.element(display).toHaveTextContent('10:24');
  // The drag of 80 pixels added 10 minutes. One key holds the result in seconds, 35 * 60 = 2100,
  // and the other in minutes.
  expect([stored('session-duration'), stored('custom-duration')]).toEqual([2100, 35]);
});

test('the end time can be set on the dial by pointer and by keyboard', async () => {
  await render(createTimer().element);
  // The dial shows the time of its last drawing, but a chosen length counts from the present second.
  vi.setSystemTime(NOW.getTime() + 50_000);
  const dial = page.getByRole('slider', { name: 'End time' });
  const { width } = dial.element().getBoundingClientRect();
  // The right edge is three o'clock. From the drawn 10:24 that is 4 hours and 36 minutes ahead.
  await dial.click({ position: { x: width - 10, y: width / 2 } });
  await expect.element(dial).toHaveAttribute('aria-valuetext', '15:00');
  // Together the two keys move the end back by 14 minutes, from 15:00 to 14:46.
  await userEvent.keyboard('{ArrowUp}{PageDown}');
  await expect.element(dial).toHaveAttribute('aria-valuetext', '14:46');
  await button('Start Focus').click();
  await expect.element(dial).not.toBeInTheDocument();
  // The 50 seconds since the drawing are part of the end, as the length counts from the moment of
  // choosing.
  expect(stored('endtime')).toBe(Date.parse('2026-09-18T14:46:50+02:00'));
});

test('a command is carried out once, and not at all if it is too late or invalid', async () => {
  const onExternalCommandApplied = vi.fn();
  store('mode', 'break');
  const screen = await render(null);
  // Rerendering keeps the same timer mounted and changes its props, so it can remember which
  // commands it has already seen.
  const send = (externalCommand: FocusPillProps['externalCommand']) =>
    screen.rerender(createTimer({ externalCommand, onExternalCommandApplied }).element);

  // A command that expired one millisecond ago is answered with a failure. The one with zero
  // seconds below gets no receipt and starts nothing.
  await send({ id: 'late', action: 'toggle', expiresAt: NOW.getTime() - 1 });
  await send({ id: 'empty', action: 'start', seconds: 0 });
  await expect.element(button('Start Break')).toBeVisible();
  await send({ id: 'ten minutes', action: 'start', seconds: 600 });
  // The same id again must not start another run or send another receipt.
  await send({ id: 'ten minutes', action: 'start', seconds: 600 });
  await expect.poll(() => document.title).toBe('10:00 - Focus');
  expect(onExternalCommandApplied.mock.calls).toEqual([
    [{ id: 'late', success: false }],
    [{ id: 'ten minutes', success: true }],
  ]);
});

test('with a full storage the timer works in its own window, and a message says why', async () => {
  await render(createTimer().element);
  const onToast = vi.fn();
  window.addEventListener('nefo-sync-toast', onToast);
  // Replacing the method on the prototype makes every write fail, whichever storage object is
  // used.
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new Error('full');
  });
  await button('Start Focus').click();
  await expect.element(button('Pause')).toBeVisible();
  passMinutes(25);
  await expect.element(button('Start Focus')).toBeVisible();
  full.mockRestore();
  expect(onToast).toHaveBeenCalled();
  // Once writing works again, the next start is stored as usual, without a new render.
  await button('Start Focus').click();
  expect(stored('active')).toBe(true);
});

test('settings are stored at once, and Escape returns the focus to their button', async () => {
  const setSoundIntensity = vi.fn();
  const { element, heard } = createTimer({ setSoundIntensity });
  await render(<div className="h-100 w-66">{element}</div>);
  await button('Settings').click();
  const settings = page.getByRole('dialog', { name: 'Settings' });
  await settings.getByRole('radio', { name: 'Strong' }).click();
  expect(setSoundIntensity).toHaveBeenCalledWith(1);

  const volume = settings.getByRole('slider', { name: 'Tick volume' });
  await volume.fill('40');
  // The slider counts in percent, while the stored volume is a fraction: 40 becomes 0.4.
  await expect.poll(() => [stored('tick-sound'), stored('tick-volume')]).toEqual([true, 0.4]);
  await volume.fill('0');
  // Switching the sound on again after a volume of 0 brings back the last audible value, 0.4.
  await settings.getByRole('button', { name: 'Clock sound' }).click();
  await expect.poll(() => [stored('tick-sound'), stored('tick-volume')]).toEqual([true, 0.4]);
  expect(heard()).toEqual(['bell', 'tick']);

  await userEvent.keyboard('{Escape}');
  await expect.element(button('Settings')).toHaveFocus();
  await expect.element(settings).not.toBeInTheDocument();
});
