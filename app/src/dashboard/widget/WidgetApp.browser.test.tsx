/*
 * Renders the whole widget page with a fake desktop shell and checks how it reacts to commands,
 * keys and the pointer. The address chooses the widget, so each test sets the query before
 * rendering. `push` sends a message as the shell would, and `calls` records what the page asked of
 * the shell.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render, renderHook } from 'vitest-browser-react';
import { createFakeShell } from '../../bridge/fakeShell';
import { WidgetApp } from './WidgetApp';

beforeEach(() => {
  const address = location.href;
  history.replaceState(null, '', '?type=brainDump&id=w1');
  // Vitest runs the returned function after each test. It also restores the viewport, which the
  // last test changes.
  return async () => {
    history.replaceState(null, '', address);
    await page.viewport(414, 896);
  };
});

/**
 * The bridge is put in place before rendering, so the widget finds it from the start. Waiting for
 * the composer makes sure that the widget has loaded.
 */
async function openWidget() {
  const shell = createFakeShell();
  vi.stubGlobal('desktopBridge', shell.bridge);
  await render(<WidgetApp />);
  await expect.element(composer).toBeVisible();
  return shell;
}

const composer = page.getByRole('textbox');

test.each([
  ['brainDump', 'focus-brain-dump-input'],
  ['board', 'focus-board-input'],
] as const)(
  'a command focuses the composer of the %s widget, even if it comes a second time',
  async (...row) => {
    const [type, command] = row;
    history.replaceState(null, '', `?type=${type}&id=w1`);
    const { push } = await openWidget();
    // The focus is removed before each command, so the second one must really set it again.
    for (const _press of ['first', 'second']) {
      (document.activeElement as HTMLElement).blur();
      push('widget:command', { type: command });
      await expect.element(composer).toHaveFocus();
    }
  },
);

test('a command changes the language', async () => {
  const { push } = await openWidget();
  push('widget:command', { type: 'language-changed', language: 'zh-Hans' });
  await expect.element(page.getByPlaceholder('捕捉一个想法')).toBeVisible();
  // An unsupported language leaves the stored one as it was: `zh-Hans` was saved as `zh-CN`, and
  // `fr` doesn't replace it.
  push('widget:command', { type: 'language-changed', language: 'fr' });
  expect(localStorage.getItem('nefo-language')).toBe('zh-CN');
});

test('the system-wide shortcut also works inside the window, once per press', async () => {
  const { calls } = await openWidget();
  const press = (repeat: boolean) =>
    window.dispatchEvent(new KeyboardEvent('keydown', { code: 'KeyB', altKey: true, repeat }));
  // The key is pressed again on each poll, since the listener may not be there yet. Presses before
  // that leave no call.
  await expect
    .poll(() => {
      press(false);
      return calls.filter(([channel]) => channel === 'desktop:run-shortcut-action');
    })
    .toEqual([['desktop:run-shortcut-action', { id: 'quickCaptureShortcut' }]]);
  // A key that is held down sends repeats, which must not run the action again.
  press(true);
  expect(calls.filter(([channel]) => channel === 'desktop:run-shortcut-action')).toHaveLength(1);
});

test('the window’s buttons are visible only while the pointer is near them', async () => {
  const { calls, push } = await openWidget();
  // Replaced only once the widget is open, so that loading it uses real timers.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const { act } = await renderHook(() => {});
  const pass = (time: number) => act(() => vi.advanceTimersByTimeAsync(time));
  const shown = () =>
    calls.flatMap(([channel, payload]) =>
      channel === 'widget:set-buttons-visible' ? [(payload as { visible: boolean }).visible] : [],
    );
  const point = (type: string, clientX: number, clientY: number) =>
    document.body.dispatchEvent(new PointerEvent(type, { clientX, clientY, bubbles: true }));

  point('pointermove', 400, 40);
  point('pointermove', 140, 30);
  await expect.poll(shown).toEqual([true]);
  // Leaving and coming back before the delay is over must not hide the buttons. Staying away for
  // 200 ms, as in the next step, does.
  point('pointermove', 400, 60);
  point('pointermove', 400, 40);
  await pass(200);
  expect(shown()).toEqual([true]);
  point('pointermove', 400, 60);
  await pass(200);
  await expect.poll(shown).toEqual([true, false]);

  point('pointermove', 10, 10);
  await expect.poll(shown).toHaveLength(3);
  // A press hides the buttons without any time passing, and moving at the same spot afterwards
  // doesn't bring them back.
  point('pointerdown', 10, 10);
  await expect.poll(shown).toHaveLength(4);
  point('pointermove', 10, 10);
  expect(shown()).toEqual([true, false, true, false]);

  // In full screen, neither the pointer, a message for another window's id nor Escape may add a
  // fifth entry.
  push('widget:fullscreen-changed', { id: 'w1', fullScreen: true });
  await pass(500);
  point('pointermove', 10, 10);
  push('widget:fullscreen-changed', { id: 'another', fullScreen: false });
  await userEvent.keyboard('{Escape}');
  expect(shown()).toHaveLength(4);
});

test('a command starts the timer in its own window', async () => {
  history.replaceState(null, '', '?type=focus&id=w1');
  const shell = createFakeShell();
  vi.stubGlobal('desktopBridge', shell.bridge);
  await render(<WidgetApp />);
  await expect.element(page.getByRole('button', { name: 'Start Focus' })).toBeVisible();
  // 599.6 seconds are rounded to 600, which the title shows as 10:00; cutting off the fraction
  // would give 9:59.
  shell.push('widget:command', { type: 'start-focus-timer', seconds: 599.6 });
  await expect.poll(() => document.title).toBe('10:00 - Focus');
});

test.each([
  ['focus', 240, 160, page.getByRole('button', { name: 'Start Focus' })],
  ['brainDump', 240, 160, composer],
  ['calendar', 283, 408, composer],
  ['notes', 240, 160, composer],
])(
  'the main control of the %s widget fits into a window of %d × %d',
  async (type, width, height, control) => {
    // Set before rendering, so the widget is laid out for this size from the start. The ratio of 1
    // below demands that no part of the control is cut off.
    await page.viewport(width, height);
    history.replaceState(null, '', `?type=${type}`);
    await render(<WidgetApp />);
    await expect.element(control).toBeInViewport({ ratio: 1 });
  },
);
