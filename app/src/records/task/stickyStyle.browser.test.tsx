/*
 * Renders a paragraph in each note colour and lets axe measure its text contrast, once per theme;
 * a second test checks what a new note stores. The list holds only the first class of each set,
 * which `getTagColorClasses` expands to the rest.
 */
import axe from 'axe-core';
import { expect, test } from 'vitest';
import { render } from 'vitest-browser-react';
import { getRandomStickyStyle, getTagColorClasses } from './stickyStyle';

const COLORS = [
  'bg-blue-50',
  'bg-green-100',
  'bg-yellow-100',
  'bg-purple-100',
  'bg-rose-100',
  'bg-orange-100',
];

test.each(['light', 'dark'])('every note can be read on a %s card', async (theme) => {
  document.documentElement.classList.toggle('dark', theme === 'dark');
  const { container } = await render(
    <div className="bg-surface p-4">
      {COLORS.map((color) => (
        <p key={color} className={`p-4 text-base ${getTagColorClasses(color)}`}>
          {color}
        </p>
      ))}
    </div>,
  );
  const contrast = await axe.run(container, { runOnly: ['color-contrast'] });
  // Axe puts what it could not decide under `incomplete`, so that counts as a failure too.
  expect([...contrast.violations, ...contrast.incomplete]).toEqual([]);
  // Without this count, a run in which axe found no text would pass.
  expect(contrast.passes[0]?.nodes).toHaveLength(COLORS.length);
});

test('a new note stores one whole set of colours, and is rotated only on request', () => {
  const { colorClass = '', ...look } = getRandomStickyStyle();
  expect(look).toEqual({ sizeClass: 'text-base' });
  const [name = ''] = colorClass.split(' ');
  expect(COLORS).toContain(name);
  expect(getTagColorClasses(colorClass)).toBe(getTagColorClasses(name));
  // A missing rotation becomes 9, which is outside the range and fails.
  expect(Math.abs(getRandomStickyStyle(true).rotation ?? 9)).toBeLessThanOrEqual(3);
});
