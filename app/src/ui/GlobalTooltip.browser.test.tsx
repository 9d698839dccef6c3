/*
 * Checks in a real browser when a title becomes a tooltip and what happens to the element's
 * attributes meanwhile. The window is wide enough for tooltips, and the tests move a fake clock by
 * hand, so waiting a second costs no time. The pointer starts on a plain text, and tests send it
 * back there to leave an element.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { GlobalTooltip } from './GlobalTooltip';

beforeEach(async () => {
  await page.viewport(1000, 600);
  // Only these two are faked. Events, observer callbacks and the retries of the assertions go on
  // while the clock stands still.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  await render(
    <>
      <GlobalTooltip />
      <p className="fixed top-[300px] left-2">away</p>
      <button type="button" title="Archive" className="fixed top-1 right-1 size-8">
        <svg aria-hidden="true" />
      </button>
      <span id="hint">Two pages</span>
      <div title="A card" className="fixed bottom-0 p-8">
        <button type="button" title="Copy it" aria-describedby="hint">
          Copy
        </button>
        <input title="Name of the copy" />
      </div>
    </>,
  );
  // If the page changes under the resting pointer, the browser fires events that close a tooltip.
  await page.getByText('away').hover();
});
afterEach(() => page.viewport(414, 896));

const tooltip = () => page.getByRole('tooltip');
const passTime = (ms: number) => vi.advanceTimersByTimeAsync(ms);

test('a title is shown after the pointer has rested for a second, inside the window', async () => {
  const archive = page.getByRole('button', { name: 'Archive' });
  await archive.hover();
  await passTime(999);
  await expect.element(tooltip()).not.toBeInTheDocument();
  await passTime(1);
  await expect.element(tooltip()).toHaveTextContent('Archive');
  // There is no room above the button, so the tooltip is below it.
  const box = tooltip().element().getBoundingClientRect();
  // The button is 32 px wide and 4 px from the edge, so a tooltip centred on it would stick out.
  // It is moved left until it ends at 1000 - 8 = 992.
  expect([box.right, box.top]).toEqual([992, archive.element().getBoundingClientRect().bottom + 8]);

  await page.getByText('away').hover();
  await expect.element(tooltip()).not.toBeInTheDocument();
  // The title is taken away while the tooltip is shown and must be back afterwards.
  expect(archive.element()).toHaveAttribute('title', 'Archive');
});

test('a tooltip goes as soon as its element has another title', async () => {
  const archive = page.getByRole('button', { name: 'Archive' });
  await archive.hover();
  await passTime(1000);
  await expect.element(tooltip()).toBeVisible();
  archive.element().setAttribute('title', 'Archived');
  await expect.element(tooltip()).not.toBeInTheDocument();
  // Giving back the borrowed title must not overwrite the new one.
  await expect.element(page.getByTitle('Archived')).toBeVisible();
});

test('the keyboard shows the title at once, and the element keeps its own description', async () => {
  const copy = page.getByRole('button', { name: 'Copy' });
  // The first Tab reaches Archive, the second Copy.
  await userEvent.keyboard('{Tab}{Tab}');
  // Focus uses a timeout of 0, which still waits for the fake clock.
  await passTime(0);
  await expect.element(tooltip()).toHaveTextContent('Copy it');
  await expect.element(copy).toHaveAccessibleDescription('Two pages Copy it');

  await userEvent.keyboard('{Escape}');
  await expect.element(tooltip()).not.toBeInTheDocument();
  expect(copy.element().getAttributeNames()).toContain('title');
  await expect.element(copy).toHaveAttribute('aria-describedby', 'hint');
});

test('a press hides the tooltip until the pointer comes back', async () => {
  const copy = page.getByRole('button', { name: 'Copy' });
  await copy.hover();
  await passTime(1000);
  await expect.element(tooltip()).toHaveTextContent('Copy it');
  // The second click also moves the pointer to the field and focuses it, and neither may bring up
  // its title.
  for (const pressed of [copy, page.getByRole('textbox')]) {
    await pressed.click();
    await passTime(2000);
    await expect.element(tooltip()).not.toBeInTheDocument();
  }
});

test('a narrow screen shows no tooltip, and a control named only by its title keeps its name', async () => {
  const archive = page.getByRole('button', { name: 'Archive' });
  await page.viewport(700, 600);
  await archive.click();
  await passTime(2000);
  await expect.element(tooltip()).not.toBeInTheDocument();
  // The name has moved to `aria-label`, so the query by name still finds the button.
  await expect.element(archive).toHaveAttribute('title', '');

  await page.viewport(1000, 600);
  // Widening the window gives nothing back by itself. The next pointer event does.
  await page.getByText('away').click();
  await expect.element(archive).toHaveAttribute('title', 'Archive');
  await expect.element(archive).not.toHaveAttribute('aria-label');
});
