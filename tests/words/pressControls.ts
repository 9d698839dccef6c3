import type { Browser, Page } from 'playwright';
import { isLoaded } from '../page/isLoaded';
import { openProfile } from '../profile';
import { FIELDS, MEANT, RECORDS } from './dashboardFields';

const PAGES = 4;

/**
 * For each field of the dashboard, presses every control in mid-sentence and writes on. Tells where the sentence broke
 * off, or where the caret was not back before the next letter, and answers whether that never happened.
 */
export async function pressControls(browser: Browser, origin: string, only?: string) {
  const began = performance.now();
  let [presses, faults] = [0, 0];
  const fields = only ? [only] : Object.keys(FIELDS);
  await Promise.all(
    Array.from({ length: PAGES }, async (_, share) => {
      const page = await openPage(browser, origin);
      for (const field of fields) {
        await openField(page, field);
        const names = await page.evaluate(nameControls);
        const cells = names.filter((_, index) => index % PAGES === share);
        for (const name of cells.filter((name) => !isMeant(`${field} > ${name}`))) {
          let fault = await press(page, name, ++presses);
          if (!fault) continue;
          // Only this press counts, and not what those before it have changed.
          await openField(page, field);
          fault = await press(page, name, ++presses);
          if (!fault) continue;
          faults++;
          console.log(`${field} > ${name}: ${fault}`);
          await openField(page, field);
        }
      }
      await page.context().close();
    }),
  );
  const minutes = ((performance.now() - began) / 60_000).toFixed(1);
  console.log(`${presses} presses in ${minutes} minutes, ${faults || 'no'} faults`);
  return !faults;
}

const isMeant = (cell: string) => MEANT.some(([cells]) => cells.test(cell));

async function openPage(browser: Browser, origin: string): Promise<Page> {
  const profile = await openProfile(browser, origin, { reducedMotion: 'reduce' });
  profile.setDefaultTimeout(60_000);
  await profile.addInitScript((records) => {
    sessionStorage.clear();
    localStorage.clear();
    for (const [key, value] of Object.entries(records)) {
      localStorage.setItem(key, JSON.stringify(value));
    }
  }, RECORDS);
  const page = await profile.newPage();
  page.on('dialog', (dialog) => void dialog.accept());
  return page;
}

/** Loads the page with the same records as before, and puts the caret behind the text of the field. */
async function openField(page: Page, field: string) {
  await page.goto('/');
  await page.waitForFunction(isLoaded);
  // Else, the page would seem to have the focus all the time.
  const tab = await page.context().newCDPSession(page);
  await tab.send('Emulation.setFocusEmulationEnabled', { enabled: true });
  await tab.send('Emulation.setFocusEmulationEnabled', { enabled: false });
  for (const place of FIELDS[field] ?? []) {
    await page.locator(place).first().focus();
    if (!(await page.evaluate(isInText))) await page.keyboard.press('Enter');
  }
  await page.keyboard.press('Control+End');
}

/** Presses a control in mid-sentence, and Escape if that has opened something. Tells what went wrong then. */
async function press(page: Page, name: string, count: number) {
  const [half, rest] = [`half${count} `, `rest${count}`];
  await page.keyboard.type(` ${half}`, { delay: 10 });
  await page.evaluate(nameControls);
  const control = page.locator(`[data-press=${JSON.stringify(name)}]`).first();
  const refusal = await control.click({ timeout: 10_000 }).catch(String);
  // The field may cover it.
  if (refusal) return refusal.includes('intercepts pointer events') ? '' : refusal;
  let focus = '';
  for (let tries = 0; tries < 10 && focus !== 'text'; tries++) {
    await page.waitForTimeout(100);
    focus = await page.evaluate(findFocus, { name, half });
    if (focus === 'opened') await page.keyboard.press('Escape');
  }
  await page.keyboard.type(rest, { delay: 10 });
  const isWhole = page.waitForFunction(isKept, half + rest, { timeout: 1000 });
  if (!(await isWhole.catch(() => false))) return 'the text broke off';
  return focus === 'text' ? '' : 'the caret was not back';
}

// The functions below run in the page.

const isInText = () => document.activeElement?.matches('input, textarea, [contenteditable]');

/** Marks what can be pressed with its module, record and name, and returns these. */
function nameControls(): string[] {
  for (const old of document.querySelectorAll('[data-press]')) old.removeAttribute('data-press');
  const controls = document.querySelectorAll<HTMLElement>(
    'button:not(:disabled), summary, [type=checkbox], [type=radio], [type=range], [role=slider]',
  );
  const names = [...controls].map((control) => {
    const isThere = control.checkVisibility({ visibilityProperty: true });
    // Who presses a row has finished. Its button lets presses through.
    const isOpen =
      getComputedStyle(control).pointerEvents !== 'none' && !control.closest('[inert]');
    if (!isThere || !isOpen) return '';
    const module = control.closest<HTMLElement>('[data-dashboard-card]')?.dataset.dashboardCard;
    const record = control.closest<HTMLElement>('[data-record-id]')?.dataset.recordId;
    const name = control.ariaLabel || control.title || control.textContent?.trim();
    const day = name?.replace(/.*, 20\d\d$/, 'day');
    control.dataset.press = [module ?? 'page', record, day].filter(Boolean).join(' ');
    return control.dataset.press;
  });
  Reflect.set(window, 'known', new WeakSet(document.querySelectorAll('*')));
  return [...new Set(names)].filter(Boolean);
}

function findFocus({ name, half }: { name: string; half: string }) {
  const focused = document.activeElement as HTMLInputElement;
  const text = focused === document.body ? '' : (focused.value ?? focused.textContent);
  if (text.includes(half.trim())) return 'text';
  const control = document.querySelector(`[data-press=${JSON.stringify(name)}]`);
  const isNew = !Reflect.get(window, 'known').has(focused);
  return isNew || control?.ariaExpanded === 'true' ? 'opened' : 'elsewhere';
}

function isKept(text: string) {
  const written = [...document.querySelectorAll('input, textarea')].map((field) =>
    Reflect.get(field, 'value'),
  );
  const stored = [localStorage, sessionStorage].flatMap((part) => Object.values(part));
  const all = [document.body.textContent, ...written, ...stored].join('\n');
  return all.replaceAll('\xa0', ' ').includes(text);
}
