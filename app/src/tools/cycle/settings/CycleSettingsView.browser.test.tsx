/*
 * Runs the cycle module in a browser and compares its settings view with what ends up in
 * `localStorage`. `open` has to store the settings before it renders, so that the module can start
 * from them, and then presses the gear. `stored` parses the entry afresh on each call, so a test
 * can poll it until a change arrives.
 */
import { StrictMode } from 'react';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { openSecondWindow } from '../../../../../tests/page/secondWindow';
import { type CycleSettings, DEFAULT_CYCLE_SETTINGS } from '../../../records/cycle/cycleSettings';
import CycleTracker from '../CycleTracker';
import { useCycleData } from '../useCycleData';

const gear = page.getByRole('button', { name: 'Cycle settings' });
const view = page.getByRole('region', { name: 'Cycle settings' });
const stored = (): CycleSettings => JSON.parse(localStorage.getItem('nefo-cycle') ?? 'null');

function Host() {
  return (
    <div style={{ width: 266, height: 300 }}>
      <CycleTracker {...useCycleData()} />
    </div>
  );
}

async function open(settings: object = {}) {
  localStorage.setItem('nefo-cycle', JSON.stringify({ ...DEFAULT_CYCLE_SETTINGS, ...settings }));
  await render(<Host />, { wrapper: StrictMode });
  await gear.click();
}

test('valid values are stored at once, and invalid ones never', async () => {
  // Another device, whose clock is ahead, has changed them last.
  await open({ hasPCOS: true, updatedAt: '2026-09-18T11:24:00.000Z' });
  await page.getByRole('switch', { name: 'PMS mode' }).click();
  // The switch alone is not stored yet. Its change waits in the form until Today supplies a start
  // date, and then both are stored together.
  expect(stored().hasPMS).toBe(false);
  await page.getByRole('button', { name: 'Today' }).click();
  await expect.poll(stored).toMatchObject({ startDate: '2026-09-18', hasPMS: true, hasPCOS: true });

  const period = page.getByRole('spinbutton', { name: 'Flow Duration' });
  // An empty field is merely unfinished and raises no alert, whereas 21 exceeds the limit of 20
  // and does. Neither replaces the stored 5.
  await period.fill('');
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  await period.fill('21');
  await expect
    .element(page.getByRole('alert'))
    .toHaveTextContent('Enter a valid date and lengths.');
  expect(stored().periodLength).toBe(5);
  await period.fill('7');
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  // The stored time is ahead of this clock, so each stored change moves it on by one millisecond:
  // Today made it .001, and the 7 makes it .002.
  expect(stored()).toMatchObject({ periodLength: 7, updatedAt: '2026-09-18T11:24:00.002Z' });

  // An irregular cycle has no length to enter, which leaves a single number field.
  await page.getByRole('switch', { name: 'Irregular cycle' }).click();
  await expect.element(view.getByRole('spinbutton')).toHaveAccessibleName('Flow Duration');
});

test('a start date that another window stores meanwhile is kept', async () => {
  await open({ startDate: '2026-08-20' });
  await page.getByRole('spinbutton', { name: 'Flow Duration' }).fill('6');
  const noted = { ...stored(), startDate: '2026-09-17' };
  // A window gets no `storage` event for its own writes, so this one must come from another
  // window.
  openSecondWindow().localStorage.setItem('nefo-cycle', JSON.stringify(noted));
  await expect.element(page.getByLabelText('Last Cycle Start')).toHaveValue('2026-09-17');
  // Storing this switch must not bring back the older start date.
  await page.getByRole('switch', { name: 'PMS mode' }).click();
  await expect
    .poll(stored)
    .toMatchObject({ startDate: '2026-09-17', periodLength: 6, hasPMS: true });
});

test('each stage has its own sections, and a deleted section can only be unticked', async () => {
  await open({ energySections: { menstrual: ['deleted'] } });
  await view.getByText('Action settings').click();
  const box = (name: string) => view.getByRole('checkbox', { name });
  await expect.element(box('Drive (Dopamine) Dopamine Snacks')).toBeChecked();
  await box('Drive (Dopamine) Dopamine Snacks').click();
  const [peace] = ['["preset-hormones","serotonin"]'];
  // Nothing was stored for this stage, yet the box was ticked. Unticking it stores the remaining
  // default as an explicit list.
  await expect.poll(() => stored().energySections?.unknown).toEqual([peace]);

  await view.getByRole('combobox', { name: 'Cycle phase' }).selectOptions('Period');
  // No section has this id, so its row exists only as long as the id is linked.
  await box('Section deleted').click();
  await expect.element(box('Section deleted')).not.toBeInTheDocument();
  expect(stored().energySections).toEqual({ unknown: [peace], menstrual: [] });
});

test('Escape closes the settings and restores the module’s scroll position', async () => {
  await open();
  await userEvent.keyboard('{Escape}');
  await expect.element(view).not.toBeInTheDocument();
  await expect.element(gear).toHaveFocus();

  const module = page.getByRole('region', { name: 'Hormone Radar' }).element();
  module.scrollTop = 120;
  // The gear still has the focus, so Enter opens the settings again.
  await userEvent.keyboard('{Enter}');
  await expect.element(view).toBeVisible();
  expect(module.scrollTop).toBe(0);
  await userEvent.keyboard('{Escape}');
  await expect.poll(() => module.scrollTop).toBe(120);
});
