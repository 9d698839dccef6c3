import { createRequire } from 'node:module';
import type axe from 'axe-core';
import type { Page } from 'playwright';

/** What an automated check finds wrong with the page as it is now, one line a fault. */
export async function findAccessibilityFaults(page: Page): Promise<string[]> {
  await page.addScriptTag({ path: createRequire(import.meta.url).resolve('axe-core') });
  return page.evaluate(async () => {
    const { violations } = await (window as unknown as { axe: typeof axe }).axe.run();
    return violations.map(({ help, nodes }) => `${help}: ${nodes.map(({ html }) => html)}`);
  });
}
