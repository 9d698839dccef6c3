/*
 * Goes through the header in a real browser as one continuous visit. Each step starts from the
 * menus, focus and language that the step before left behind, so the order matters.
 */
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { i18n } from '../../services/i18n';
import { bindSiteHeader } from './bindSiteHeader';
import { SiteShell } from './SiteShell';

test('menus open one at a time, close for everything else, and follow the language', async () => {
  // This is above the 960 pixels at which `bindSiteHeader` changes over; the later 900 is below,
  // and crossing that limit closes the menus.
  await page.viewport(1280, 800);
  const screen = await render(<SiteShell part="nav" />);
  const menus = () => document.querySelectorAll('details[open]').length;
  const wide = screen.getByRole('navigation', { name: 'Main navigation' });

  await wide.getByText('Product', { exact: true }).click();
  await wide.getByText('Resources').click();
  expect(menus()).toBe(1);
  await userEvent.keyboard('{Escape}');
  expect(menus()).toBe(0);
  // Escape puts the focus on the summary of the closed menu, which is why Enter can open it again.
  expect(document.activeElement?.textContent).toBe('Resources');
  await userEvent.keyboard('{Enter}');
  expect(menus()).toBe(1);
  await page.viewport(900, 800);
  await expect.poll(menus).toBe(0);

  // Binding the header a second time does nothing.
  expect(bindSiteHeader()).toBeUndefined();
  await screen.getByRole('button', { name: 'CN' }).click();
  await expect.poll(() => i18n.language).toBe('zh-CN');
  await expect
    .element(screen.getByRole('button', { name: 'CN' }))
    .toHaveAttribute('aria-pressed', 'true');
  // The Chinese blog has no `/en` in its path.
  expect(document.querySelector('[data-site-link=card]')).toHaveAttribute('href', '/blog/card');
});
