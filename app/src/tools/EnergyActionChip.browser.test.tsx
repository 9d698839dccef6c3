/*
 * Checks the two fallbacks of an action chip: the star for its icon and the grey for its outline.
 */
import { expect, test } from 'vitest';
import { render } from 'vitest-browser-react';
import { EnergyActionLabel, EnergyActionOutline } from './EnergyActionChip';

test('an action with an unknown icon shows a star', async () => {
  const { container } = await render(
    <>
      <EnergyActionLabel icon="Sparkles" title="Stretch" />
      <EnergyActionLabel title="Walk" />
      <EnergyActionLabel icon="Bed" title="Nap" />
    </>,
  );
  // className of an SVG element is no plain string, so the names are read from classList.
  const icons = [...container.querySelectorAll('svg')].map(({ classList }) => classList.value);
  expect(icons.map((icon) => icon.includes('lucide-star'))).toEqual([true, true, false]);
});

// Only text classes, with or without dark:, pass to the outline. The first row also has two spaces
// in a row, and rows without a text class get grey.
test.each([
  [
    'bg-rose-100 text-rose-700  dark:bg-rose-900/30 dark:text-rose-300',
    'text-rose-700 dark:text-rose-300',
  ],
  ['bg-rose-100', 'text-slate-400 dark:text-slate-500'],
  [undefined, 'text-slate-400 dark:text-slate-500'],
])('the outline of a chip in %s is drawn in %s', async (color, expected) => {
  const { container } = await render(<EnergyActionOutline color={color} />);
  expect(container.firstElementChild?.className.endsWith(` ${expected}`)).toBe(true);
});
