/*
 * Renders whole standalone pages in a browser, inside the real `SyncProvider`, to check zen mode,
 * the focus after it, and embedding. The tests share one document, address and local storage, so
 * what one of them changes there is visible to the next.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { openSecondWindow } from '../../../../tests/page/secondWindow';
import { SyncProvider } from '../../sync/SyncProvider';
import { StandaloneApp } from './StandaloneApp';

const root = document.documentElement;

test('in zen mode the module fills the page, and its title or Escape ends that', async () => {
  await render(<StandaloneApp feature="focus-clock" />, { wrapper: SyncProvider });
  const enter = page.getByRole('button', { name: 'Zen Mode' }).first();
  // Pressed while the module, whose title is the way back, still loads.
  (enter.element() as HTMLElement).click();
  const leave = page.getByRole('button', { name: 'Exit Zen Mode' });
  await expect.element(leave).toHaveFocus();
  await expect.element(page.getByRole('banner')).not.toBeInTheDocument();

  // This Escape has closed something else, so zen mode must ignore it.
  const take = (event: Event) => event.preventDefault();
  // With `once`, only the first Escape has its default prevented. The second reaches zen mode
  // untouched and ends it.
  document.body.addEventListener('keydown', take, { once: true });
  await userEvent.keyboard('{Escape}');
  await expect.element(leave).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('banner')).toBeVisible();
  await expect.element(enter).toHaveFocus();
});

test('whoever ends zen mode in mid-sentence goes on writing', async () => {
  await render(<StandaloneApp feature="board" />, { wrapper: SyncProvider });
  await page.getByRole('button', { name: 'Zen Mode' }).first().click();
  const field = page.getByRole('textbox', { name: /Enter to send/ });
  await field.click();
  await userEvent.keyboard('Milk ');
  // The field has the focus at this moment. If the header button took it, "tea" would not end up
  // in the text.
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('banner')).toBeVisible();
  await userEvent.keyboard('tea');
  await expect.element(field).toHaveTextContent('Milk tea');
});

test('an embedded module takes its theme and view from the other site', async () => {
  const address = location.href;
  history.replaceState(null, '', '?view=days&days=3');
  const onReady = vi.fn();
  const embedded = { embedded: true, themeOverride: 'dark', onReady };
  const screen = await render(<StandaloneApp feature="calendar" {...embedded} />, {
    wrapper: SyncProvider,
  });
  await expect.element(page.getByRole('button', { name: '3 days' })).toBeVisible();
  // The callback goes to both the boundary and the module, and must still run just once.
  expect(onReady).toHaveBeenCalledOnce();
  // The user's own theme becomes light here, as if changed in another tab, but the override must
  // keep the page dark.
  openSecondWindow().localStorage.setItem('nefo-darkmode-v3', '"light"');
  await expect.poll(() => localStorage.getItem('nefo-darkmode-v3')).toBe('"light"');
  expect(root.classList).toContain('dark');

  // The address still asks for three days. Without `embedded` that is ignored, so the month view
  // appears, and the stored light theme applies.
  await screen.unmount();
  await render(<StandaloneApp feature="calendar" />, { wrapper: SyncProvider });
  await expect.element(page.getByRole('button', { name: 'Month', exact: true })).toBeVisible();
  expect(root.classList).not.toContain('dark');
  history.replaceState(null, '', address);
});
