import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import type axe from 'axe-core';
import type { Page } from 'playwright';

/** Checks the page, once it has come to rest, and returns one line for each fault. */
export async function findAccessibilityFaults(page: Page): Promise<string[]> {
  // While a part fades in, it has too little contrast.
  await page.waitForFunction(
    () => !document.getAnimations().some((animation) => animation instanceof CSSTransition),
  );
  // The page's policy forbids added scripts, so the test evaluates axe from outside.
  await page.evaluate(readFileSync(createRequire(import.meta.url).resolve('axe-core'), 'utf8'));
  return page.evaluate(async () => {
    const { violations } = await (window as unknown as { axe: typeof axe }).axe.run();
    return violations.map(({ help, nodes }) => `${help}: ${nodes.map(({ html }) => html)}`);
  });
}
