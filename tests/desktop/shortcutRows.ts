import type { Page } from 'playwright';

/** The rows in which a page shows the shortcuts, and a hand that gives one of them other keys. */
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
