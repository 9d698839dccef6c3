import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import type axe from 'axe-core';
import type { Page } from 'playwright';

/** What an automated check finds wrong with the page as it is now, one line a fault. */
export async function findAccessibilityFaults(page: Page): Promise<string[]> {
  // The page itself runs no script that is put into it.
  await page.evaluate(readFileSync(createRequire(import.meta.url).resolve('axe-core'), 'utf8'));
  return page.evaluate(async () => {
    const { violations } = await (window as unknown as { axe: typeof axe }).axe.run();
    return violations.map(({ help, nodes }) => `${help}: ${nodes.map(({ html }) => html)}`);
  });
}
