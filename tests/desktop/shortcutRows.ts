import type { Page } from 'playwright';

/** Finds the rows of the shortcuts on a page, and records new keys for one of them. */
export function findShortcutRows(page: Page) {
  const row = (name: string) => page.getByRole('listitem').filter({ hasText: name });
  const type = (keys: string): Promise<unknown> => page.keyboard.press(keys);
  async function record(name: string, keys: string, press = type) {
    await row(name)
      .getByRole('button', { name: `${name} ` })
      .click();
    await press(keys);
  }
  return { row, record };
}
