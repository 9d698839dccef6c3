/*
 * Checks that the application still shows its modules and takes new tasks when the values in
 * localStorage are damaged. Both tests start it with records of many kinds and let it settle, so
 * that records it adds itself are damaged too. The first sends one broken variant after another
 * into the open page, then loads pages anew on storage that was left damaged. The second cuts the
 * ends off stored texts and checks which records survive a fresh load.
 */
import { readdirSync, readFileSync } from 'node:fs';
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { openApplication } from './application';
import { NOW } from './moment';

const at = '2026-09-17T08:00:00.000Z';
/**
 * The task and the card below refer to each other: the text and boardItemIds name card 3, whose
 * content links back to task 1. Change their ids only together.
 */
const task = {
  id: 1,
  text: 'See [the card](tavrin://board/3) 🌱',
  done: false,
  completedAt: null,
  createdAt: at,
  updatedAt: at,
  order: 1,
  orderUpdatedAt: at,
  partition: 'all',
  dueDate: '2026-09-18',
  colorClass: 'bg-yellow-100 text-yellow-700',
  sizeClass: 'text-base',
  rotation: 1,
  subtasks: [{ id: 2, text: 'A step', done: true, completedAt: at, createdAt: at }],
  liked: true,
  lifecycleEvents: [{ id: 'e', type: 'restored', at }],
  previousTaskIds: ['9'],
  boardItemIds: [3],
  calendarOrder: 1,
};
const card = {
  id: 3,
  type: 'text',
  content: 'Leads to [a task](tavrin://task/1)',
  metadata: { title: 'Card' },
  title: 'Card',
  thoughts: [{ id: 't', content: 'A thought', images: [{ src: 'x' }], createdAt: at }],
  pinned: true,
  partition: 'Home',
  createdAt: at,
  updatedAt: at,
};

/** Records of every kind. The application adds those that it writes at its start. */
const RECORDS = {
  'nefo-tasks': [task],
  'nefo-archived-tasks': [{ ...task, id: 11, done: true, completedAt: at, archivedAt: at }],
  'nefo-cancelled-tasks': [{ ...task, id: 21, cancelledAt: at, cancelledFrom: 'nefo-tasks' }],
  'nefo-pasteboard': [card],
  'nefo-floating-video': { type: 'youtube', id: 'first_video', content: '', itemId: 3 },
  'nefo-floating-video-position': { x: 16, y: 16 },
  'nefo-video-progress': { first_video: { currentTime: 12, duration: 90 } },
  'nefo-trash-bin': [{ content: task, sourceKey: 'nefo-tasks', deletedAt: at }],
  'nefo-cycle': { startDate: '2026-09-10', cycleLength: 28, periodLength: 5, hasPMS: true },
  'nefo-brain-dump-page-names': { 'brain-dump-primary': { name: 'Now', color: 'rose' } },
  'nefo-recent-archive-searches': ['tea'],
  'nefo-timer-active': true,
  'nefo-timer-endtime': NOW.getTime() + 600_000,
};

/** Each row: wrong texts that replace stored values, and further pages to open with them. */
const NONSENSE = [
  ['null and an empty record', ['null', '{}'], ['/brain-dump', '/clock']],
  ['enormous numbers', ['-1e300', '1e999'], ['/radar', '/calendar']],
  ['half a character and a mixed list', ['"\\ud83d"', '[null,7,"a",[{}]]'], ['/menu', '/breath']],
  [
    'values nested too deeply',
    ['['.repeat(9000) + ']'.repeat(9000), `${'{"a":'.repeat(9000)}1${'}'.repeat(9000)}`],
    ['/menu?mode=bingo', '/board'],
  ],
] as const;

test.each(NONSENSE)('every module still works with %s in storage', async (_, nonsense, paths) => {
  const { openWindow } = await openApplication({ records: RECORDS });
  const page = await openWindow();
  await findModules(page);
  const stored: [string, string][] = await page.evaluate(() => Object.entries(localStorage));
  // Later entries win in a Map, so a stored text replaces the 'null' given to its key. Keys that
  // only the code mentions are tested as well, starting from null.
  const texts = new Map([...findKeys().map((key) => [key, 'null'] as const), ...stored]);
  expect(await page.evaluate(damage, { texts: [...texts], nonsense })).toBe('');

  // Until here the page met damage only through events. Loading it again makes it start on the
  // damaged values.
  await page.goto('/?panel=data');
  await findModules(page);
  const data = page.getByRole('dialog');
  await data.getByRole('radio').last().press('Space');
  await data.locator('summary, li').nth(5).waitFor();
  await page.keyboard.press('Escape');
  await page.locator('[data-board-mention=input]').fill('Buy milk');
  await page.keyboard.press('Enter');
  await page.getByRole('checkbox', { name: 'Buy milk' }).waitFor();

  for (const path of paths) {
    await page.goto(path);
    await page.locator('.standalone-module > :not([data-loading])').waitFor();
    expect(await page.locator('[role=alert] h2').allTextContents()).toEqual([]);
  }
});

test('lists that were cut short keep their complete records and take new ones', async () => {
  const { openWindow } = await openApplication({
    records: {
      ...RECORDS,
      'nefo-tasks': [task, { ...task, id: 5 }],
      'nefo-pasteboard': [card, { ...card, id: 6 }],
    },
  });
  const page = await openWindow();
  await findModules(page);
  await page.evaluate(() => {
    for (const [key, text] of Object.entries(localStorage)) {
      // Cutting two characters from a list of records removes the last '}]', so task 1 and card 3
      // stay complete while task 5 and card 6 do not. Numbers and true are skipped, since a
      // shortened number could still be valid.
      if (/^["[{]/.test(text)) localStorage.setItem(key, text.slice(0, -2));
    }
  });

  await page.goto('/');
  await findModules(page);
  await page.locator('[data-board-mention=input]').fill('Buy milk');
  await page.keyboard.press('Enter');
  await page.getByRole('checkbox', { name: 'Buy milk' }).waitFor();
  await page.reload();
  await findModules(page);
  // A message leads to what could not be read.
  await page.getByRole('button', { name: 'Storage Map' }).click();
  await page.getByRole('button', { name: 'Unreadable: Current Tasks' }).click();
  await page.getByText('{"id":5,"text":"See').waitFor();
  await page.keyboard.press('Escape');
  await page.getByRole('checkbox', { name: 'Buy milk' }).waitFor();
  await page.getByTestId('brain-dump-task-1').waitFor();
  await page.goto('/board');
  await page.getByRole('article').getByText('A thought').waitFor();
});

/** Checks that all modules show. A broken one is replaced by a message with a heading. */
async function findModules(page: Page) {
  await page.locator('[data-calendar-module]').waitFor();
  // The locator is looked up again on each try, so this ends only when no loading element is left.
  // The checks below read the page once without waiting, so they must come after it.
  await page.locator('[data-loading]').first().waitFor({ state: 'detached' });
  expect(await page.locator('[data-dashboard-card]').count()).toBe(8);
  expect(await page.locator('[role=alert] h2').allTextContents()).toEqual([]);
}

/**
 * Runs in the page. Replaces each part of each stored value with nonsense, and returns the first
 * fault that shows. Then leaves every key damaged in some way.
 */
async function damage(options: {
  texts: [key: string, text: string][];
  nonsense: readonly string[];
}) {
  const { texts, nonsense } = options;
  let fault = '';
  window.addEventListener('error', ({ message }) => {
    fault = message;
  });
  const left = new Map<string, string>();
  for (const [index, [key, text]] of texts.entries()) {
    const damaged = nonsense.flatMap((part) => spoil(parse(text), part));
    // The sound text goes last. It shows whether the page recovers, and it ensures that the next
    // key is damaged while the earlier ones are whole.
    for (const next of [...damaged, text]) {
      await store(key, next);
      fault ||= document.querySelector('[role=alert] h2')?.textContent ?? '';
      if (fault) return `${fault} ${key}: ${next.slice(0, 999)}`;
    }
    // A damaged card is left out of the dashboard. With the whole layout damaged, all cards show.
    left.set(key, damaged[key === 'nefo-layout' ? 0 : index % damaged.length] ?? '');
  }
  // Written only after the loop, so that each key was first tested on its own. No event is sent
  // here, so the damage waits for the next page load.
  for (const [key, text] of left) localStorage.setItem(key, text);
  return '';

  async function store(key: string, text: string) {
    localStorage.setItem(key, text);
    // The browser sends storage events only to other windows, so the page needs this one to learn
    // of its own write.
    window.dispatchEvent(new StorageEvent('storage', { key, storageArea: localStorage }));
    await new Promise((resolve) => setTimeout(resolve));
  }

  function parse(text: string): unknown {
    try {
      return JSON.parse(text);
    } catch {
      return text;
    }
  }

  /** Returns the value as texts with one nonsense each. In lists, only the first entry gets it. */
  function spoil(value: unknown, nonsense: string): string[] {
    if (typeof value !== 'object' || !value) return [nonsense];
    // For {"a":1,"b":[2,3]} and the nonsense null, the results are null, {"a":null,"b":[2,3]},
    // {"a":1,"b":null} and {"a":1,"b":[null,3]}.
    const members = Object.entries(value);
    const isList = Array.isArray(value);
    const damaged = members.slice(0, isList ? 1 : undefined).flatMap(([place, member]) =>
      spoil(member, nonsense).map((part) => {
        // The parts are joined as texts, because parsing would change some nonsense: 1e999 becomes
        // Infinity, which JSON.stringify writes as null.
        const parts = members.map(([name, sound]) => {
          const text = name === place ? part : JSON.stringify(sound);
          return isList ? text : `${JSON.stringify(name)}:${text}`;
        });
        return isList ? `[${parts}]` : `{${parts}}`;
      }),
    );
    return [nonsense, ...damaged];
  }
}

/** Finds all storage keys in the code, so that the test also covers new ones. */
function findKeys(): string[] {
  const files = readdirSync('app/src', { recursive: true, encoding: 'utf8' });
  const code = files
    .filter((file) => /^(?!.*\.test\.).*\.tsx?$/.test(file))
    .map((file) => readFileSync(`app/src/${file}`, 'utf8'));
  // Quotes must stand on both sides of a key but are not part of the match. A key completed by ${}
  // in a template is not found, as $ is not among the allowed characters.
  return [...new Set(code.join().match(/(?<=['"`])(nefo-|tavrin_)[\w:-]+(?=['"`])/g))];
}
