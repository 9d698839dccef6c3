/*
 * Checks that half-written text outlives its page, whether that is closed, reloaded, left or
 * crashed, and that it comes back in the right field. A test opens the application with records by
 * storage key, types with the page's keyboard, ends or changes the page and then looks at what a
 * later page shows or stores. The windows of a test share local storage, through which one can
 * find what another left. Several tests type into `#first-words`, which is there before the
 * scripts have run, and expect the application to move those words into a field of its own.
 */
import { setTimeout } from 'node:timers/promises';
import type { Locator, Page } from 'playwright';
import { expect, test } from 'vitest';
import { openApplication } from './application';
import { NOW } from './moment';
import { fillStorage } from './page/fillStorage';

/**
 * Card and task both read "Tea", so helpers that look for this text can open either, depending on
 * the page.
 */
const TEA = { id: 1, type: 'text', content: 'Tea', createdAt: '2026-09-17T08:00:00.000Z' };
const TASK = { id: 1, text: 'Tea', createdAt: TEA.createdAt };
/**
 * The leading space parts it from the word already in a field. Lookups use the trimmed text.
 */
const TYPED = ' for everybody who comes on Friday';

// Two drafts are open at once, one in the card's thought and one in the composer of the board.
// Each is cut off within a word, so that the rest typed later shows whether the old text was
// continued.
test('drafts on the board are kept when their window closes, until they are sent', async () => {
  const { openWindow } = await openApplication({ records: { 'nefo-pasteboard': [TEA] } });
  const closed = await openWindow('/board');
  await closed.getByRole('button', { name: 'Add a thought' }).click();
  await closed.keyboard.type('With mi');
  await closed.getByRole('textbox', { name: /^Enter to send/ }).fill('Buy le');
  // The reload comes before the close, so a draft that was itself restored has to be kept a second
  // time.
  await closed.reload();
  await closed.getByText('Buy le').waitFor();
  // With `runBeforeUnload`, `close` does not wait until the page is gone, hence the poll after it.
  await closed.close({ runBeforeUnload: true });
  await expect.poll(() => closed.isClosed()).toBe(true);

  const page = await openWindow('/board');
  const composer = page.getByRole('textbox', { name: /^Enter to send/ });
  await expect.poll(() => composer.innerText()).toContain('Buy le');
  await composer.click();
  // "Buy le" and "mons" make "Buy lemons" only if the cursor stands behind the restored text.
  await page.keyboard.type('mons');
  await page.keyboard.press('Enter');
  const card = page.getByRole('article').filter({ hasText: 'Tea' });
  await page.getByRole('article').filter({ hasText: 'Buy lemons' }).waitFor();
  await card.getByRole('button', { name: 'Add a thought' }).click();
  await page.keyboard.type('lk');
  await page.keyboard.press('Control+Enter');
  await card.getByText('With milk').waitFor();

  // A third window shows whether the sent drafts are gone. Had "Buy le" been left behind, its "B"
  // would be in the composer.
  const last = await openWindow('/board');
  await last.getByText('With milk').waitFor();
  expect(await last.getByRole('textbox', { name: /^Enter to send/ }).innerText()).not.toContain(
    'B',
  );
});

// Both windows write into the same field, each for another day, so one draft must not replace the
// other, and the chosen day has to come back with the text.
test('half-written events come back one after another, each with its day', async () => {
  const { openWindow } = await openApplication();
  const findField = (page: Page) => page.getByRole('textbox', { name: 'New event...' });
  const closed = [await openWindow(), await openWindow()];
  for (const [index, day] of ['September 5', 'September 30'].entries()) {
    const page = closed[index] as Page;
    await page.getByRole('button', { name: `${day}, 2026` }).click();
    await findField(page).fill(day);
  }
  for (const page of closed) {
    await page.close({ runBeforeUnload: true });
    await expect.poll(() => page.isClosed()).toBe(true);
  }

  const page = await openWindow();
  // One round for each closed window. The focus event is sent by hand to make the page look for a
  // draft, and Enter saves the event, which leaves the field to the next draft.
  for (const _ of closed) {
    await page.evaluate(() => window.dispatchEvent(new Event('focus')));
    await expect.poll(() => findField(page).inputValue()).toContain('September');
    await findField(page).press('Enter');
  }
  const tasks = await page.evaluate(() => JSON.parse(localStorage.getItem('nefo-tasks') ?? ''));
  const days = tasks.map(({ text, dueDate }: Record<string, string>) => [text, dueDate]);
  // Which draft comes first is left open, so the result is sorted. As texts, "September 30" comes
  // before "September 5", because "3" is less than "5".
  expect(days.sort()).toEqual([
    ['September 30', '2026-09-30'],
    ['September 5', '2026-09-05'],
  ]);
});

// Unlike other drafts, the name is not offered again but used: the tag exists in the next window.
// The empty field at the end shows that the name was not kept a second time.
test('a tag that is being named when its window closes is made, and its name is no draft any more', async () => {
  const { openWindow } = await openApplication();
  const closed = await openWindow('/board');
  await closed.getByRole('button', { name: 'New Tag' }).click();
  await closed.keyboard.type('Trips');
  await closed.close({ runBeforeUnload: true });
  await expect.poll(() => closed.isClosed()).toBe(true);

  const page = await openWindow('/board');
  await page.getByRole('tab', { name: 'Trips' }).waitFor();
  await page.getByRole('button', { name: 'New Tag' }).click();
  expect(await page.getByRole('textbox', { name: 'New tag...' }).inputValue()).toBe('');
});

test.each([
  ['a card', '/board', openCard],
  ["a zone's name", '/brain-dump', openZoneName],
  ['an action', '/menu', openAction],
])(
  'a window closes without a question if the text of %s fits into the room for drafts',
  async (_record, place, open) => {
    const { openWindow } = await openApplication({ records: { 'nefo-pasteboard': [TEA] } });
    const page = await openWindow(place);
    await open(page);
    // The page has to set its draft room aside before the rest of the storage is filled. Filled
    // earlier, the storage would have no such room to spare.
    await page.waitForFunction(() => localStorage.getItem('tavrin-draft-room'));
    await page.evaluate(fillStorage, 'exceptDraftRoom');
    await page.keyboard.type(TYPED);
    await page.close({ runBeforeUnload: true });
    await expect.poll(() => page.isClosed()).toBe(true);
    const next = await openWindow(place);
    // A zone is found by its label and the other records by their text, so either counts.
    await next.getByText(TYPED.trim()).or(next.getByLabel(TYPED.trim())).waitFor();
  },
);

// The counterpart of the test above: here the draft room is filled as well, so the typed words can
// be kept nowhere and closing would lose them.
test.each([
  {
    place: '/board',
    records: { 'nefo-pasteboard': [TEA] },
    open: openCard,
  },
  { place: '/brain-dump', records: { 'nefo-tasks': [TASK] }, open: openTaskText },
  { place: '/menu', open: openAction },
])(
  'a window asks before it closes if its changes on $place no longer fit into the storage',
  async ({ place, records, open }) => {
    const { openWindow } = await openApplication({ records });
    const page = await openWindow(place);
    await open(page);
    await page.evaluate(fillStorage);
    await page.keyboard.type(TYPED);

    // Waiting begins before the page is told to close, as the dialog could otherwise open before
    // anything listens for it.
    const question = page.waitForEvent('dialog');
    await page.close({ runBeforeUnload: true });
    const dialog = await question;
    expect(dialog.type()).toBe('beforeunload');
    // Dismissing the question means staying, so the page must still be open and show the words.
    await dialog.dismiss();
    await page.getByText(TYPED.trim()).waitFor();
  },
);

// Text and picture fare differently here: a few letters fit into the storage, the picture does
// not. Both have to reach the next window although the page closes without a question.
test('half a thought with a picture for which there is no room is in the next window, even if none could ask', async () => {
  const { openWindow } = await openApplication({ records: { 'nefo-pasteboard': [TEA] } });
  const page = await openWindow('/board');
  const add = (window: Page) => window.getByRole('button', { name: 'Add a thought' }).click();
  await add(page);
  await page.evaluate(fillStorage);
  // Taking one entry out of the full storage makes a little room again, enough for the typed
  // letters.
  await page.evaluate(() => localStorage.removeItem('1024-1'));
  await page.keyboard.type('With mi');
  await page.locator('article input[type=file]').setInputFiles('app/public/icon128.png');
  // The picture is read only after it was chosen. Reloading before its preview appears could lose
  // it for another reason than the one tested.
  await page.locator('article form img').waitFor();
  await page.reload();
  // Browsers let no page ask that nobody has touched since it was loaded.
  await setTimeout(4000);
  await page.close({ runBeforeUnload: true });
  await expect.poll(() => page.isClosed()).toBe(true);

  const next = await openWindow('/board');
  await add(next);
  await next.getByText('With mi').waitFor();
  await next.locator('article form img[src^="data:"]').waitFor();
});

// A crash gives the page no chance to run code as it ends, so only what it stored while the user
// was typing can come back.
test.each([
  ['a task', '/brain-dump', openTaskText],
  ['a card', '/board', openCard],
  [
    'a thought',
    '/board',
    async (page: Page) => {
      await page.getByText('Milk').dblclick();
      // A double click leaves the cursor in or around the word that was hit. End moves it behind
      // "Milk", so the typed words follow the old ones.
      await page.getByRole('textbox', { name: 'Capture a thought…' }).press('End');
    },
  ],
])(
  'the next window goes on with what was written into %s in one that crashed',
  async (_record, place, open) => {
    const { openWindow } = await openApplication({
      records: {
        'nefo-tasks': [TASK],
        'nefo-pasteboard': [
          { ...TEA, thoughts: [{ id: 'a', content: 'Milk', createdAt: TEA.createdAt }] },
        ],
      },
    });
    // Matches the composer of either page. The `$` keeps out "Capture a thought…" with its
    // ellipsis, the name of the field in which a thought on a card is written.
    const composer = { name: /^(Capture a thought|Enter to send.*)$/ };
    const page = await openWindow(place);
    // The composer holds a draft of its own while the record is edited, so two unsent texts must
    // outlive the crash side by side.
    await page.getByRole('textbox', composer).fill('Buy lemons');
    await open(page);
    await page.keyboard.type(TYPED);
    // By then it has left a copy.
    await page.waitForFunction((typed) => JSON.stringify(localStorage).includes(typed), TYPED);
    await crash(page);

    // The next one may crash before anything is typed there.
    for (let windows = 2; windows > 0; windows--) {
      const next = await openWindow(place);
      await next.getByText('Buy lemons').waitFor();
      await next.getByText(TYPED.trim()).waitFor();
      await crash(next);
    }
  },
);

// Both windows start from "Tea" and add to it without knowing of each other's words, so keeping
// just the later version would lose half of what was written.
test.each([
  ['a task', '/brain-dump', openTaskText],
  ['a card', '/board', openCard],
])(
  'if two windows crash that both change %s, the next one has the words of both',
  async (_record, place, open) => {
    const { openWindow } = await openApplication({
      records: { 'nefo-tasks': [TASK], 'nefo-pasteboard': [TEA] },
    });
    const pages = [await openWindow(place), await openWindow(place)];
    for (const [index, page] of pages.entries()) {
      // Key presses should reach a window as they would for a user, who writes in the one in
      // front.
      await page.bringToFront();
      await open(page);
      await page.keyboard.press('End');
      await page.keyboard.type(` and ${index}`);
    }
    // Both copies must be stored before the first crash.
    for (const [index, page] of pages.entries()) {
      const typed = `and ${index}`;
      await page.waitForFunction((typed) => JSON.stringify(localStorage).includes(typed), typed);
    }
    for (const page of pages) await crash(page);
    // Either order of the additions will do, "Tea and 0 and 1" or "Tea and 1 and 0", but "Tea" may
    // appear just once.
    await (await openWindow(place)).getByText(/^Tea and (0 and 1|1 and 0)$/).waitFor();
  },
);

// A draft may be shown by one window only, or it would be sent twice. The duplicate is the
// exception: it shows the text too, but emptying and closing it must leave the draft of the first
// window alone.
test('of windows that open together, one goes on with half a sentence, and a duplicated one takes it from none', async () => {
  const { openWindow } = await openApplication();
  const composer = { name: 'Capture a thought' };
  const first = await openWindow('/brain-dump');
  await first.getByRole('textbox', composer).fill('Buy le');
  await first.waitForFunction(() => JSON.stringify(localStorage).includes('Buy le'));
  const opening = first.waitForEvent('popup');
  // A window opened by script starts with a copy of its opener's session storage, as a duplicated
  // tab does. `void` keeps `evaluate` from returning the window object.
  await first.evaluate(() => void window.open('/brain-dump'));
  const duplicate = await opening;
  await duplicate.getByText('Buy le').waitFor();
  await duplicate.getByRole('textbox', composer).fill('');
  await duplicate.close({ runBeforeUnload: true });
  await expect.poll(() => duplicate.isClosed()).toBe(true);
  await crash(first);

  const next = await Promise.all([1, 2, 3, 4].map(() => openWindow('/brain-dump')));
  // Gives one digit for each window, such as "0100" if just the second shows the text.
  const count = async () =>
    (await Promise.all(next.map((page) => page.getByText('Buy le').count()))).join('');
  await expect.poll(count).toContain('1');
  // The poll ends as soon as one window has the text. The others get another second in which they
  // could wrongly take it too.
  await setTimeout(1000);
  // Accepts "0100" but neither "0110" nor "0000".
  expect(await count()).toMatch(/^0*10*$/);
});

/** On the dashboard, the helpful thoughts stand above the modules, one of which has such a button, too. */
const EDIT = 'button[aria-label=Edit]:not([data-dashboard-card] *)';

// Edit is pressed again after the second reload but not after the first: the action has to show by
// itself, while the helpful thought is looked for once its field is open.
test('half an action and half a helpful thought are still there when their pages have loaded again', async () => {
  const { openWindow } = await openApplication();
  const page = await openWindow('/menu');
  const edit = page.locator(EDIT);
  await edit.click();
  await page.getByRole('button', { name: 'Add', exact: true }).first().click();
  await page.keyboard.type('Water the pl');
  await page.reload();
  await page.getByText('Water the pl').waitFor();

  await page.goto('/');
  const thought = page.getByRole('textbox', { name: 'Automatic Thought' });
  await edit.click();
  await thought.fill('I am sl');
  await page.reload();
  await edit.click();
  expect(await thought.inputValue()).toBe('I am sl');
});

test.each([
  ['/menu', (page: Page) => page.getByRole('button', { name: 'Add', exact: true }).first()],
  ['/menu', (page: Page) => page.getByRole('button', { name: 'Hype Playlist', exact: true })],
  ['/', (page: Page) => page.getByPlaceholder('New Tag')],
])('half a name for something on %s is in its field again after a crash', async (place, find) => {
  const { openWindow } = await openApplication();
  // Used before and after the crash, so the second window reaches the field by the same presses as
  // the first. The half name then has to be there without any typing.
  const open = async () => {
    const page = await openWindow(place);
    await page.locator(EDIT).click();
    await find(page).click();
    return page;
  };
  const page = await open();
  await page.keyboard.type('Water the pl');
  await page.waitForFunction(() => JSON.stringify(localStorage).includes('Water the pl'));
  await crash(page);
  // Looks for the focused input instead of a name, as each case has another field.
  const field = (await open()).locator('input:focus');
  await expect.poll(() => field.inputValue()).toBe('Water the pl');
});

// The sentence is typed in four parts: into the field, after each of two reloads while the scripts
// are held back, and after the application has come back. No letter may be lost or land elsewhere.
test.each([
  [
    'a new task',
    '/',
    (page: Page) => page.getByRole('textbox', { name: 'Capture a thought' }).click(),
  ],
  ['a task', '/brain-dump', openTaskText],
  ['the next step of a task beside another day', '/', openStepInCalendar],
  ["a zone's name", '/brain-dump', openZoneName],
  ["a new tag's name", '/board', (page: Page) => page.getByTitle('New Tag').click()],
  ["an action's name", '/menu', openAction],
  ['a card', '/board', openCard],
  [
    'a new thought',
    '/board',
    (page: Page) => page.getByRole('button', { name: 'Add a thought' }).click(),
  ],
])('whoever reloads the page in mid-sentence goes on in %s', async (_record, place, open) => {
  const { openWindow } = await openApplication({
    records: { 'nefo-tasks': [TASK], 'nefo-pasteboard': [TEA] },
  });
  const page = await openWindow(place);
  await open(page);
  await page.keyboard.type(' for every');
  let load = () => {};
  // The promise holds back each script until `load` is called. Its resolver is kept outside, so
  // that the test decides when the application may start.
  const loaded = new Promise<void>((resolve) => {
    load = resolve;
  });
  await page.route('**/*.js', async (route) => {
    await loaded;
    // The editor of a task may come much later than its row.
    if (route.request().url().includes('OpenTask')) await setTimeout(3000);
    await route.continue();
  });
  // Waiting for the whole page would never end here, because its scripts are held back. `commit`
  // returns as soon as the new document begins.
  await page.reload({ waitUntil: 'commit' });
  await page.locator('#first-words').waitFor({ state: 'attached' });
  await page.keyboard.type('body wh');
  // Whoever finds the page slow may reload it once more.
  await page.reload({ waitUntil: 'commit' });
  await page.locator('#first-words').waitFor({ state: 'attached' });
  // Continues "body wh" from before the second reload, so the early words have to be kept even
  // though no script of the application has picked them up yet.
  await page.keyboard.type('o comes');
  load();
  const read = () => page.evaluate(() => (document.activeElement as HTMLTextAreaElement).value);
  // Compares a part only, since some fields begin with older text such as "Tea" and others were
  // empty.
  await expect.poll(read).toContain('for everybody who comes');
  await page.keyboard.type(' today');
  // More typing shows that the cursor stands at the end of the joined words and not in front of
  // them.
  await expect.poll(read).toContain('for everybody who comes today');
});

test.each([
  ['/brain-dump', 'nefo-tasks', (text: Locator) => text.click().then(() => text.click())],
  ['/board', 'nefo-pasteboard', (text: Locator) => text.dblclick()],
])('whoever reloads %s while writing far down its list goes on there', async (place, key, open) => {
  // Each record has both `text` and `content`, so the same list serves as tasks and as cards. The
  // timestamps fall as the ids rise, 1000 for the first and 911 for the last.
  const records = Array.from({ length: 90 }, (_, id) => {
    const text = `Tea ${id}.`;
    return { ...TEA, timestamp: 1000 - id, id: id + 100, text, content: text };
  });
  const { openWindow } = await openApplication({ records: { [key]: records } });
  const page = await openWindow(place);
  const text = page.getByText('Tea 70.');
  await page.mouse.move(600, 400);
  // A row far down may not exist until the list is scrolled near it, so the wheel turns until it
  // is found. After the reload the test does not scroll: the page itself has to return to the row.
  while (!(await text.count())) await page.mouse.wheel(0, 900);
  await open(text);
  // A locator searches anew at each use, so after the reload it finds the new editor, and only if
  // that has the focus.
  const editor = page.locator('[role=textbox]:focus');
  await editor.press('End');
  await page.keyboard.type(' for every');
  await page.reload();
  await expect.poll(() => editor.textContent()).toBe('Tea 70. for every');
  await page.keyboard.type('body');
  await expect.poll(() => editor.textContent()).toBe('Tea 70. for everybody');
});

// "18:3" is no complete time yet. Neither a reload nor another size of the calendar may finish,
// drop or reformat it while the user is about to type the last digit.
test.each<[string, (page: Page) => Promise<unknown>]>([
  ['the page reloads', (page) => page.reload()],
  [
    'the calendar grows',
    (page) => page.locator('[data-dashboard-card=calendar] .module-title-toggle').click(),
  ],
])('a time of which half is typed when %s is completed by the next digit', async (_case, act) => {
  const { openWindow } = await openApplication();
  const page = await openWindow();
  await page.getByRole('textbox', { name: 'New event...' }).fill('Tea @today');
  await page.keyboard.press('Enter');
  await page.locator('[data-dashboard-card=calendar] [aria-label=Tea]').press('Enter');
  await page.getByRole('button', { name: 'Edit task' }).press('Enter');
  const editor = page.locator('[aria-label="Edit task"]:focus');
  await editor.filter({ hasText: 'Tea' }).press('End');
  await page.keyboard.type(' @18:3');
  await act(page);
  // The `$` makes sure that nothing was added behind the half time.
  await expect.poll(() => editor.textContent()).toMatch(/@18:3$/);
  await page.keyboard.type('0');
  await page.keyboard.press('Enter');
  const read = () => page.evaluate(() => JSON.parse(localStorage.getItem('nefo-tasks') ?? ''));
  // With "0" the time reads 18:30, so the stored date must contain ":30:". The text is "Tea"
  // alone, as the time has moved into the date.
  await expect.poll(read).toMatchObject([{ text: 'Tea', dueDate: expect.stringMatching(/:30:/) }]);
});

// "2027/01/1" could already be read as the first of January. It has to stay as typed, so that "5"
// makes it the fifteenth.
test('a date of which half is typed when the page reloads is completed by the next digit', async () => {
  const { openWindow } = await openApplication();
  const page = await openWindow('/brain-dump');
  await page.getByRole('textbox', { name: 'Capture a thought' }).fill('Tea @tomorrow');
  await page.keyboard.press('Enter');
  await page.getByTitle('Edit date').click();
  const field = page.getByRole('textbox', { name: 'Edit date' });
  await field.fill('2027/01/1');
  await page.reload();
  await expect.poll(() => field.inputValue()).toBe('2027/01/1');
  await page.keyboard.type('5');
  await page.keyboard.press('Enter');
  const read = () => page.evaluate(() => JSON.parse(localStorage.getItem('nefo-tasks') ?? ''));
  await expect.poll(read).toMatchObject([{ text: 'Tea', dueDate: '2027-01-15' }]);
});

test.each([
  ['its field is not there any more', () => {}],
  ['the user presses another field before', (composer: Locator) => composer.click()],
])('what was typed after a reload begins a new text if %s', async (_case, press) => {
  const { openWindow } = await openApplication();
  const page = await openWindow();
  await page.locator(EDIT).click();
  await page.getByRole('textbox', { name: 'Automatic Thought' }).fill('I am sl');
  await page.reload({ waitUntil: 'commit' });
  await page.locator('#first-words').waitFor({ state: 'attached' });
  await page.keyboard.type('ow');
  const composer = page.getByRole('textbox', { name: 'Capture a thought' });
  // In the first case this does nothing and the page has to give up waiting for the field. In the
  // second, the press decides at once where the letters go.
  await press(composer);
  const read = () => composer.evaluate((field: HTMLTextAreaElement) => field.value);
  await expect.poll(read).toBe('ow');
});

// The step being edited is gone after the reload while its task remains. The words must neither
// change the task nor wait for the step for good.
test('what was typed after a reload soon begins a new text if only the task of its step is still there', async () => {
  const subtasks = [{ id: 2, text: 'Cups', createdAt: TEA.createdAt }];
  const { openWindow } = await openApplication({
    records: { 'nefo-tasks': [{ ...TASK, subtasks }] },
  });
  const page = await openWindow('/brain-dump');
  await page.getByText('Tea', { exact: true }).click();
  await page.getByRole('button', { name: 'Edit task: Cups' }).press('Enter');
  await page.keyboard.type(' and pl');
  // Runs at each later load, before the scripts of the page, and stores the task without its step
  // "Cups".
  await page.addInitScript(
    (tasks) => localStorage.setItem('nefo-tasks', tasks),
    JSON.stringify([TASK]),
  );
  await page.reload({ waitUntil: 'commit' });
  await page.locator('#first-words').waitFor({ state: 'attached' });
  await page.keyboard.type('ates');
  const composer = page.getByRole('textbox', { name: 'Capture a thought' });
  const read = () => composer.evaluate((field: HTMLTextAreaElement) => field.value);
  // Allows eight seconds, since the page may look for the missing step for a while before it turns
  // to the composer.
  await expect.poll(read, { timeout: 8000 }).toBe('ates');
});

test('whoever presses another card in mid-sentence and reloads the page goes on with the sentence', async () => {
  const milk = { ...TEA, id: 2, content: 'Milk' };
  const { openWindow } = await openApplication({ records: { 'nefo-pasteboard': [TEA, milk] } });
  const page = await openWindow('/board');
  await page.getByRole('button', { name: 'Add a thought' }).first().click();
  await page.keyboard.type('For every');
  // The press takes the focus out of the sentence without opening another text, so the last place
  // of writing is still the thought.
  await page.getByText('Milk').click();
  await page.reload({ waitUntil: 'commit' });
  await page.locator('#first-words').waitFor({ state: 'attached' });
  await page.keyboard.type('body');
  const read = () => page.evaluate(() => (document.activeElement as HTMLTextAreaElement).value);
  await expect.poll(read).toBe('For everybody');
});

test('what is typed while the page of the task list loads is in its field', async () => {
  const { openWindow } = await openApplication();
  // Starts from a picture, so none of the application runs before the task list is loaded by
  // `goto`.
  const page = await openWindow('/icon48.png');
  await page.goto('/brain-dump', { waitUntil: 'commit' });
  await page.locator('#first-words').waitFor({ state: 'attached' });
  await page.keyboard.type('Buy le');
  const composer = page.getByRole('textbox', { name: 'Capture a thought' });
  await expect
    .poll(() => composer.evaluate((field: HTMLTextAreaElement) => field.value))
    .toBe('Buy le');
});

// Each Enter ends a line, so 50 lines must become 50 records, in order and without two of them
// running together where the application takes over from the early field.
test.each([
  ['/brain-dump', 'nefo-tasks'],
  ['/board', 'nefo-pasteboard'],
])('whoever types a list while %s loads has each line as it was typed', async (place, key) => {
  const { openWindow } = await openApplication();
  const page = await openWindow('/calendar');
  await page.getByRole('textbox', { name: 'New event...' }).click();
  let load = () => {};
  const loaded = new Promise<void>((resolve) => {
    load = resolve;
  });
  await page.route('**/*.js', async (route) => {
    await loaded;
    await route.continue();
  });
  await page.goto(place, { waitUntil: 'commit' });
  await page.locator('#first-words').waitFor({ state: 'attached' });
  const lines = Array.from({ length: 50 }, (_, line) => `Tea ${line}`);
  // The first 30 lines are typed while no script has arrived.
  await page.keyboard.type(`${lines.slice(0, 30).join('\n')}\n`);
  load();
  // The other 20 come slowly while the application starts, so the change of fields falls between
  // key presses.
  await page.keyboard.type(`${lines.slice(30).join('\n')}\n`, { delay: 30 });
  const read = async () => {
    const list = await page.evaluate((key) => JSON.parse(localStorage.getItem(key) ?? '[]'), key);
    // A task has its words in `text` and a card in `content`. The newest record is stored first,
    // so the list is turned round to compare it with the typed order.
    return list.map(({ text, content }: Record<string, string>) => text ?? content).reverse();
  };
  await expect.poll(read).toEqual(lines);
});

// Moving the focus ends a composition, which would leave "ni" behind as text. The page therefore
// has to wait with its own field until the word is finished.
test('a word that an input method composes while the page of the task list loads stays whole', async () => {
  const { openWindow } = await openApplication();
  const page = await openWindow('/icon48.png');
  await page.goto('/brain-dump', { waitUntil: 'commit' });
  await page.locator('#first-words').waitFor({ state: 'attached' });
  // Playwright's keyboard has no compositions, so they are sent over the browser's own debugging
  // protocol.
  const devices = await page.context().newCDPSession(page);
  const compose = (text: string) =>
    devices.send('Input.imeSetComposition', { text, selectionStart: 0, selectionEnd: 0 });
  await compose('ni');
  const composer = page.getByRole('textbox', { name: 'Capture a thought' });
  await composer.waitFor();
  // By then, the composer would have taken the focus.
  await setTimeout(1000);
  await compose('nihao');
  // Replaces the composed letters with the finished word, after which the words may move to the
  // composer.
  await devices.send('Input.insertText', { text: '你好' });
  await expect
    .poll(() => composer.evaluate((field: HTMLTextAreaElement) => field.value))
    .toBe('你好');
});

test('what was typed after a reload is a new thought in the next window if this one closes before its field is back', async () => {
  const { openWindow } = await openApplication({ records: { 'nefo-tasks': [TASK] } });
  const page = await openWindow();
  await openStepInCalendar(page);
  await page.keyboard.type('Cups ');
  // This file never arrives.
  await page.route('**/CalendarModule*.js', () => {});
  // The handler above neither answers nor aborts the request, so the calendar with the field of
  // the step stays away for as long as this page lives.
  await page.reload({ waitUntil: 'commit' });
  await page.getByRole('textbox', { name: 'Capture a thought' }).waitFor();
  await page.keyboard.type('plates');
  await page.close({ runBeforeUnload: true });
  const next = await openWindow();
  const composer = next.getByRole('textbox', { name: 'Capture a thought' });
  const read = () => composer.evaluate((field: HTMLTextAreaElement) => field.value);
  // Without "Cups ", which belonged to the step: what follows the reload counts as a text of its
  // own.
  await expect.poll(read).toBe('plates');
});

test('whoever reloads the page before the next word of an empty text writes that word', async () => {
  const { openWindow } = await openApplication({ records: { 'nefo-tasks': [TASK] } });
  const page = await openWindow('/brain-dump');
  const read = () => page.evaluate(() => (document.activeElement as HTMLTextAreaElement).value);
  await openTaskText(page);
  await page.keyboard.press('Control+a');
  // An emptied text is not kept as a draft: after the reload the field has "Tea" again, which
  // gives "Tea and soup".
  await page.keyboard.press('Delete');
  await page.reload();
  await page.keyboard.type(' and soup');
  await expect.poll(read).toBe('Tea and soup');
  await page.getByRole('textbox', { name: 'Capture a thought' }).click();
  await page.keyboard.type('Milk');
  await page.keyboard.press('Enter');
  await page.reload();
  // The composer was empty but had the focus when the page reloaded, so it gets these words. The
  // line break sends "Eggs", and "Butter" stays in the field.
  await page.keyboard.type('Eggs\nButter');
  await expect.poll(read).toBe('Butter');
  await page.getByText('Tea and soup').waitFor();
  await page.getByText('Eggs').waitFor();
});

// Nothing was typed into the step, and the new page is another one. "Milk" must become a task of
// its own and not a step of "Tea".
test('whoever opens another page before a step is begun writes a new thought there', async () => {
  const { openWindow } = await openApplication({ records: { 'nefo-tasks': [TASK] } });
  const page = await openWindow();
  await openStepInCalendar(page);
  await page.goto('/brain-dump');
  await page.keyboard.type('Milk');
  await page.keyboard.press('Enter');
  await page.locator('[data-record-id]').filter({ hasText: 'Milk' }).waitFor();
  const read = () => page.evaluate(() => JSON.parse(localStorage.getItem('nefo-tasks') ?? ''));
  // Arrays have to agree in length here, so a third task would fail the test as well.
  await expect.poll(read).toMatchObject([{ text: 'Milk' }, { text: 'Tea' }]);
});

test("what was typed on a page without a field becomes a thought about the page's card, or a new one later", async () => {
  const cups = { ...TEA, id: 2, content: 'Cups' };
  const { openWindow } = await openApplication({ records: { 'nefo-pasteboard': [TEA, cups] } });
  const page = await openWindow('/board');
  const read = () => page.evaluate(() => (document.activeElement as HTMLTextAreaElement).value);
  await openCard(page);
  await page.keyboard.type(' time');
  // This address shows the second card, while the unfinished change belongs to the first. "Blue"
  // has to go into the thought field of the page that is open now.
  await page.goto('/board/2');
  await page.keyboard.type('Blue');
  await page.getByRole('textbox', { name: 'Capture a thought…' }).waitFor();
  await expect.poll(read).toBe('Blue');

  await page.goto('/menu');
  await page.keyboard.type('Milk');
  // Waits until the early field has no opacity in its style. On this page it keeps the words, as
  // there is no field to pass them to.
  await page.locator('#first-words:not([style*=opacity])').waitFor();
  await page.goto('/brain-dump');
  // The next page with a composer takes over what the menu could not use.
  await expect.poll(read).toBe('Milk');
});

// "Milk" is sent with Enter before the composer exists, and the press then lands next to the
// field. The words typed afterwards must not be added to "Milk", nor may "Sugar" from the board
// turn up.
test('what was sent before its field was there is a thought of its own after a press beside the field', async () => {
  const { openWindow } = await openApplication({ records: { 'nefo-pasteboard': [TEA] } });
  const page = await openWindow('/board');
  await page.getByRole('textbox', { name: /^Enter to send/ }).fill('Sugar');
  await page.goto('/brain-dump', { waitUntil: 'commit' });
  await page.locator('#first-words').waitFor({ state: 'attached' });
  await page.keyboard.type('Milk\n');
  const composer = page.getByRole('textbox', { name: 'Capture a thought' });
  // The point lies near the upper edge of the form, outside the field itself.
  await page.locator('form', { has: composer }).click({ position: { x: 40, y: 3 } });
  await page.keyboard.type('Eggs', { delay: 100 });
  const read = () => page.evaluate(() => JSON.parse(localStorage.getItem('nefo-tasks') ?? '[]'));
  // Exactly one task: "Eggs" has not been sent and must still be in the composer.
  await expect.poll(read).toMatchObject([{ text: 'Milk' }]);
  await expect.poll(() => composer.textContent()).toBe('Eggs');
});

// Checks that an older state of the task, plain "Tea", does not replace the longer text when the
// page restores what earlier ones left.
test('a new task that is changed right after a reload keeps its words after the next one', async () => {
  const { openWindow } = await openApplication();
  const page = await openWindow('/brain-dump');
  // From here, the clock goes on, which tells what was changed later.
  await page.context().clock.setSystemTime(NOW);
  await page.getByRole('textbox', { name: 'Capture a thought' }).fill('Tea');
  await page.keyboard.press('Enter');
  await page.reload();
  await openTaskText(page);
  await page.keyboard.type(TYPED);
  await page.keyboard.press('Enter');
  // By then, the change is no news any more.
  await setTimeout(500);
  await page.reload();
  // By then, the page has put back what those before it have left.
  await setTimeout(3000);
  // The timeout is short because the pause before it has already given the page time to restore. A
  // text that was replaced meanwhile would not be found.
  await page.getByText(TYPED.trim()).waitFor({ timeout: 1000 });
});

test('a password that is being written when the page reloads is not stored', async () => {
  const { openWindow } = await openApplication();
  const page = await openWindow();
  // Adds a password field by hand, so the test does not depend on a form of the application.
  await page.evaluate(() => {
    const field = Object.assign(document.createElement('input'), { type: 'password' });
    document.body.append(field);
    field.focus();
  });
  await page.keyboard.type('secret');
  await page.reload();
  // Looks through both kinds of storage, since each of them outlives a reload.
  const stored = await page.evaluate(() => JSON.stringify([sessionStorage, localStorage]));
  expect(stored).not.toContain('secret');
});

// Two fields were used before the reload, first the task and then the search. Typing has to go on
// in the later one.
test('whoever reloads the page while searching the archive goes on there, and not in the text of before', async () => {
  const { openWindow } = await openApplication({ records: { 'nefo-tasks': [TASK] } });
  const page = await openWindow('/brain-dump');
  await openTaskText(page);
  await page.keyboard.type(' time');
  await page.getByTitle('View Archive').click();
  const search = page.getByRole('textbox', { name: /^Search through the past/ });
  await search.fill('Al');
  await page.reload();
  await page.keyboard.type('pha');
  // The place is kept but not the search words: "pha" stands alone, without the "Al" from before.
  await expect.poll(() => search.inputValue()).toBe('pha');
});

/**
 * Ends the page's process at once, so no handler for leaving the page runs. Returns only when the
 * crash is reported, so a next window surely opens after it.
 */
async function crash(page: Page) {
  const devices = await page.context().newCDPSession(page);
  const crash = page.waitForEvent('crash');
  // Not awaited, because a crashed page may never answer. The rejection is swallowed, as it would
  // otherwise fail the test run.
  devices.send('Page.crash').catch(() => {});
  await crash;
}

/**
 * Needs a card that reads exactly "Tea", so it has to be called before the text is changed.
 * Waiting for the editor keeps the first typed letters from going elsewhere.
 */
async function openCard(page: Page) {
  await page.getByText('Tea', { exact: true }).dblclick();
  await page.getByRole('textbox', { name: 'Content details' }).waitFor();
}

/**
 * The action can be pressed for renaming only after Edit. `exact` keeps out other buttons whose
 * names merely contain "Edit".
 */
async function openAction(page: Page) {
  await page.getByRole('button', { name: 'Edit', exact: true }).click();
  await page.getByRole('button', { name: 'Hype Playlist', exact: true }).click();
}

async function openZoneName(page: Page) {
  // The label may go on after "Zone 1", hence the pattern for its beginning.
  await page.getByLabel(/^Zone 1/).dblclick();
}

/**
 * Opens the field for the next step of "Tea" inside the calendar, beside a day other than the
 * task's own. The task must have no date, as it is picked from those still to be scheduled.
 */
async function openStepInCalendar(page: Page) {
  const calendar = page.locator('[data-dashboard-card=calendar]');
  await calendar
    .getByRole('button', { name: /\b(?:14|16), / })
    .first()
    .click();
  await calendar.getByText('To schedule').click();
  await calendar.getByText('Tea', { exact: true }).click();
  await calendar.getByRole('textbox', { name: 'Break it down...' }).click();
}

/**
 * The first press selects the row, and only then is its edit button used. As with the card, the
 * text must still be exactly "Tea".
 */
async function openTaskText(page: Page) {
  await page.getByText('Tea', { exact: true }).click();
  await page.getByRole('button', { name: 'Edit task' }).press('Enter');
  await page.getByRole('textbox', { name: 'Edit task' }).waitFor();
}
