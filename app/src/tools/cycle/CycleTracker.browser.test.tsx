/*
 * Runs the whole tracker in a real browser, from the stored settings to the pixels on the screen.
 * A test usually calls `open`, which fills the local storage and renders `Host`, then acts through
 * mouse, finger or keyboard and checks names, values and places. `toScreen` lets the tests name
 * places in the chart's own units, whatever the size of the card. The expected days and dates hold
 * for a today of 2026-09-18.
 */
import { StrictMode } from 'react';
import { expect, test, vi } from 'vitest';
import { cdp, page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { finger } from '../../../../tests/page/finger';
import { mouse } from '../../../../tests/page/mouse';
import { type CycleSettings, DEFAULT_CYCLE_SETTINGS } from '../../records/cycle/cycleSettings';
import CycleTracker from './CycleTracker';
import { useCycleData } from './useCycleData';

/**
 * An absent entry reads as null instead of making `JSON.parse` fail.
 */
const stored = (): CycleSettings => JSON.parse(localStorage.getItem('nefo-cycle') ?? 'null');
const button = (name: string) => page.getByRole('button', { name, exact: true });
const slider = (name: string) => page.getByRole('slider', { name });
const radar = page.getByLabelText('Your cycle, sleep and mood today');

async function open(settings: Partial<CycleSettings> = {}, size = { width: 267, height: 648 }) {
  // Has to come before the render, so that the tracker starts with these settings. The merge is
  // shallow: a given `energySections` replaces the default one as a whole.
  localStorage.setItem('nefo-cycle', JSON.stringify({ ...DEFAULT_CYCLE_SETTINGS, ...settings }));
  return render(
    <div style={size}>
      <Host />
    </div>,
    { wrapper: StrictMode },
  );
}

/**
 * A component of its own, since the hook `useCycleData` has to be called while one renders.
 */
const Host = () => <CycleTracker {...useCycleData()} />;

/** Turns a point of the chart into one on the screen. */
function toScreen(x: number, y: number) {
  // The matrix holds the chart's size and scroll position at this moment, so a point is valid
  // until the layout moves. Call this after `open`.
  const chart = radar.element() as unknown as SVGSVGElement;
  return new DOMPoint(x, y).matrixTransform(chart.getScreenCTM() ?? undefined);
}

// The start date counts as day 1: from 2026-09-07 to the 18th gives D12. From 2026-08-19 it gives
// D31, which is 31 - 28 = 3 days late with the default length. The last number is the count of
// phases that the ring offers as buttons.
test.each<[string, Partial<CycleSettings>, string[], number]>([
  ['no start date', {}, ['Waiting phase'], 0],
  ['a day of a regular cycle', { startDate: '2026-09-07' }, ['D12', 'Near ovulation'], 5],
  ['a late period', { startDate: '2026-08-19' }, ['D31', '3 days later than expected'], 0],
  ['PMS', { startDate: '2026-08-26', hasPMS: true }, ['D24', 'PMS'], 5],
  ['an irregular cycle', { startDate: '2026-09-16', irregular: true }, ['D3', 'Period'], 1],
])(
  'with %s, the centre names the phase and the ring shows the known ones',
  async (_case, settings, texts, phases) => {
    await open(settings);
    for (const text of texts)
      await expect.element(page.getByText(text, { exact: true })).toBeVisible();
    expect(page.getByRole('button', { name: /^About / }).elements()).toHaveLength(phases);
  },
);

test('a knob follows the mouse around the radar, and its words change with it', async () => {
  const vibrate = vi.spyOn(navigator, 'vibrate');
  await open();
  const sleep = slider('Sleep');
  await expect.element(sleep).toHaveAttribute('aria-valuetext', 'Rested');
  // The knob's place while Sleep is at its highest level, which the check above makes sure of.
  const knob = toScreen(487, 238);
  await mouse.press(knob.x, knob.y);
  // `first` is needed because `StatusPanel` holds the same word further down.
  await expect.element(page.getByText('Rested', { exact: true }).first()).toBeVisible();
  for (const [x, y, words] of [
    // First half-way up the slider, then far outside the chart above the slider's first end.
    [478, 110, 'Fair'],
    [480, 112, 'Fair'],
    [340, -300, 'Poor'],
  ] as const) {
    const place = toScreen(x, y);
    await mouse.move(place.x, place.y);
    await expect.element(sleep).toHaveAttribute('aria-valuetext', words);
  }
  // The move after the lift goes back to where Rested was, and must no longer drag the knob.
  await mouse.lift(knob.x, knob.y);
  await mouse.move(knob.x, knob.y);
  // One for Rested to Fair and one for Fair to Poor. The second point within Fair adds none, nor
  // does the move after the lift.
  expect(vibrate).toHaveBeenCalledTimes(2);
  await expect.element(sleep).toHaveFocus();

  await userEvent.keyboard('{ArrowRight}');
  await expect.element(sleep).toHaveAttribute('aria-valuenow', '1');
  // End already reaches the highest level, so the arrow after it shows that the value stops at 2.
  await userEvent.keyboard('{End}{ArrowUp}');
  await expect.element(sleep).toHaveAttribute('aria-valuenow', '2');
  // The button goes round where the slider stops: (2 + 1) % 3 is 0, so Rested is followed by Poor.
  await button('Sleep Rested').click();
  await expect.element(button('Sleep Poor')).toBeVisible();
  await expect.element(page.getByRole('img', { name: 'Sleepy Nubblet' })).toBeVisible();
  // A moment after the change, the centre shows the phase of the cycle again.
  await expect.element(page.getByText('Waiting phase')).toBeVisible();
});

test('the buttons stay in their places while their words change', async () => {
  await open({}, { width: 241, height: 648 });
  const sleep = page.getByRole('button', { name: /^Sleep/ });
  const mood = page.getByRole('button', { name: /^Mood/ });
  const places = new Set<string>();
  // Presses 0, 3 and 6 go to Mood and the other six to Sleep. With three levels each, the nine
  // presses show every pair of levels once.
  for (let press = 0; press < 9; press++) {
    await (press % 3 ? sleep : mood).click();
    // Mood comes after Sleep in the row, so a change in the width of either button could move it
    // or wrap it. The set keeps equal places once, and a single entry means that it stayed put.
    const { offsetLeft, offsetTop } = mood.element() as HTMLElement;
    places.add(`${offsetLeft} ${offsetTop}`);
  }
  expect([...places]).toHaveLength(1);
});

test('a finger on a knob moves the knob and does not scroll the module', async () => {
  // The card is low on purpose: without overflow, `scrollTop` would be 0 whatever the finger did.
  await open({}, { width: 267, height: 400 });
  const [from, to] = [toScreen(350, 331), toScreen(466, 274)];
  await finger.press(from.x, from.y);
  await finger.move(to.x - 2, to.y + 8);
  await finger.move(to.x, to.y);
  await expect.element(slider('Mood')).toHaveAttribute('aria-valuetext', 'Low');
  await finger.lift();
  // Waits for the end of the drag before the scroll position is read.
  await expect.element(slider('Mood')).not.toHaveAttribute('data-dragged');
  expect(page.getByRole('region', { name: 'Hormone Radar' }).element().scrollTop).toBe(0);
});

test('each phase shows its description to the pointer and to the keyboard', async () => {
  // Day 12 is not in the PMS phase, so the descriptions below belong to the phase pointed at and
  // not to today's.
  await open({ startDate: '2026-09-07', hasPMS: true });
  const info = page.getByRole('complementary');
  const late = toScreen(246, 160);
  await mouse.move(late.x, late.y);
  await expect.element(info).toHaveTextContent('Autumn · PMS');
  await mouse.press(late.x, late.y);
  await mouse.lift(late.x, late.y);
  // The description stays open while the pointer is on it, so that its text can be selected.
  await info.click();
  await expect.element(info).toBeVisible();
  await userEvent.hover(button('Cycle settings'));
  await expect.element(info).not.toBeInTheDocument();

  // Focus without a click, as a click would open the settings in place of the radar. The next Tab
  // then lands on the first phase.
  button('Cycle settings').element().focus();
  await userEvent.tab();
  await expect.element(info).toHaveTextContent('Winter · Period');
  await userEvent.keyboard('{Escape}');
  await expect.element(info).not.toBeInTheDocument();
  // Escape closed the description but left the focus on the phase, so Enter opens the same one
  // again.
  await userEvent.keyboard('{Enter}');
  await expect.element(info).toBeVisible();
  // The numbers are the phases reached: four presses of Tab lead from the first to the fifth.
  for (const _ of [2, 3, 4, 5]) await userEvent.tab();
  await expect.element(info).toHaveTextContent('Autumn · PMS');
});

test('actions that suit the day are ticked, and count as points and stars', async () => {
  const { container } = await open({ startDate: '2026-09-17' });
  const points = page.getByRole('progressbar', { name: 'Action progress (game state)' });
  // With no action ticked, sleep and mood alone give 30, as for the rested day in
  // `energyStats.test.ts`.
  await expect.element(points).toHaveAttribute('value', '30');
  // Collected once: the buttons keep their keys while they are ticked, so the same elements can be
  // measured before and after.
  const actions = container.querySelectorAll('[aria-pressed]');
  const titles = Array.from(actions, ({ textContent }) => textContent ?? '');
  const places = () => [
    radar.element().clientWidth,
    ...Array.from(actions, (action) => (action as HTMLElement).offsetTop),
  ];
  const before = places();
  for (const title of titles.slice(0, 6)) await button(title).click();
  await expect.element(page.getByRole('status')).toHaveTextContent(`Completed: ${titles[5]}`);
  // The same 74 that `energyStats.test.ts` expects for six actions, and the seven paths below
  // match its total of 7.
  await expect.element(points).toHaveAttribute('value', '74');
  expect(places(), 'nothing moves away from the pointer').toEqual(before);
  const stars = page.getByRole('img', { name: '6 improvements' });
  expect(stars.element().querySelectorAll('path')).toHaveLength(7);

  // This button calls `onShowActions`, which focuses the first action. Enter then unticks it, and
  // the count falls from 6 to 5.
  await button('6 improvements').click();
  await expect.element(button(titles[0] ?? '')).toHaveFocus();
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('status')).toHaveTextContent(`Undone: ${titles[0]}`);
  await expect.element(button('5 improvements')).toBeVisible();
});

test('missing settings are replaced by default ones', async () => {
  // Valid JSON that holds no settings, so parsing succeeds and the defaults have to step in later.
  // `open` would store the defaults itself and hide the case.
  localStorage.setItem('nefo-cycle', 'null');
  await render(<Host />);
  await button('Cycle settings').click();
  await button('Today').click();
  await expect.poll(stored).toMatchObject({ startDate: '2026-09-18', cycleLength: 28 });
});

test.each([
  ['a low card keeps it readable', 267, 300, 170],
  ['a high card is as wide as it', 267, 800, 225],
  ['in a large card it stops growing', 700, 900, 340],
])('the chart takes the room that is left: %s', async (_case, width, height, expected) => {
  await open({}, { width, height });
  // With 0 digits the width may be less than half a pixel off: 224.6 passes for 225, but 224.4
  // does not.
  expect(radar.element().getBoundingClientRect().width).toBeCloseTo(expected, 0);
});

test('links to the menu that older versions kept for the tracker are replaced by the default ones', async () => {
  // An old link is a JSON array kept as a string, in the place where an id of a section is
  // expected now.
  const legacy = JSON.stringify(['custom-cycle-energy-v1', 'food']);
  await open({ startDate: '2026-09-17', energySections: { menstrual: [legacy] } });
  // The old list had one entry, so a length of 2 tells replaced links from kept ones (1) and from
  // removed ones (0).
  await expect.poll(() => stored().energySections?.menstrual).toHaveLength(2);
  expect(stored().startDate).toBe('2026-09-17');
});

test('nothing moves with reduced motion, and otherwise only after a change', async () => {
  // Goes through the browser's debugging protocol and applies to the page, not to the rendered
  // tree. It would outlast this test, so the last line resets it with an empty value.
  const emulate = (value: string) =>
    cdp().send('Emulation.setEmulatedMedia', {
      features: [{ name: 'prefers-reduced-motion', value }],
    });
  const { container } = await open({ startDate: '2026-09-17' });
  const movements = () => container.getAnimations({ subtree: true }).length;
  // Lets movements from the first render end, so that those counted next come from the click.
  await expect.poll(movements).toBe(0);
  await button('Sleep Rested').click();
  await expect.poll(movements).toBeGreaterThan(0);
  await emulate('reduce');
  await expect.poll(movements).toBe(0);
  await button('Sleep Poor').click();
  await expect.element(button('Sleep Fair')).toBeVisible();
  // Read once and not polled, because polling would also pass after a movement that had run and
  // ended. The wait above makes sure that the change is on the screen.
  expect(movements()).toBe(0);
  await emulate('');
});
