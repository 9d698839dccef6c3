/*
 * Runs the whole reframer in a real browser and checks both the page and what ends up in local
 * storage. Most tests put a small library into storage before rendering, then work through the
 * dialog as a user would. Because storing and rendering may come later than a press, results are
 * mostly polled for. The cases cover adding, deleting and undoing thoughts, changing tags and
 * language, drafts of a closed window, and the timed rotation.
 */
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { mouse } from '../../../../tests/page/mouse';
import { i18n } from '../../services/i18n';
import { keepWriting } from '../../writing/keepWriting';
import CognitiveReframer from './CognitiveReframer';
import { getPresetThoughts } from './reframerThoughts';

keepWriting();

const THOUGHTS = 'nefo-reframer-thoughts-v7';
const FILTER = 'nefo-reframer-active-tags-v2';

const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
const read = (key: string) => JSON.parse(localStorage.getItem(key) ?? 'null');
const store = (key: string, value: unknown) => localStorage.setItem(key, JSON.stringify(value));
const thought = (id: string, ...tags: string[]) => ({
  id,
  neg: `No ${id}`,
  pos: `Yes ${id}`,
  tags,
});
/**
 * All thoughts are in the grid at once, and those not on turn are marked `invisible`, so this
 * finds the one that can be seen.
 */
const shown = () => document.querySelector('[title="Tap for next shift"] .grid > :not(.invisible)');

test('a thought that the user adds is shown among the others, and its deletion can be undone', async () => {
  await render(<CognitiveReframer />);
  await button('Edit').click();
  await page.getByLabelText('Automatic Thought').fill('I am slow');
  await page.getByPlaceholder('New Tag').fill('Home');
  await page.getByLabelText('Empowered Reframe').fill('Slow is a speed');
  await userEvent.keyboard('{Enter}');
  // The default tag is selected from the start. "Home" was only typed into the tag field, yet it
  // has to be saved with the thought.
  const added = { neg: 'I am slow', pos: 'Slow is a speed', tags: ['🧘 General', 'Home'] };
  // The library holds 24 other thoughts, so the new one is the 25th, at index 24.
  await expect.poll(() => read(THOUGHTS)).toHaveLength(25);
  expect(read(THOUGHTS)[24]).toMatchObject(added);

  const { updatedAt } = read(THOUGHTS)[24];
  // As if another device had changed it last, whose clock is ahead.
  vi.setSystemTime(Date.now() - 3_600_000);
  await button('Delete: I am slow').click();
  await expect.poll(() => read(THOUGHTS)).toHaveLength(24);
  const [[, deletedAt = ''] = []] = Object.entries<string>(read('nefo-deleted-ids')[THOUGHTS]);
  // The clock now runs an hour behind `updatedAt`, so the plain time would make the deletion look
  // older than the change. The same holds below for undo, which has to be newer than the deletion.
  expect(deletedAt > updatedAt).toBe(true);
  await button('Undo').click();
  await expect.poll(() => read(THOUGHTS)[24]).toMatchObject(added);
  expect(read(THOUGHTS)[24].updatedAt > deletedAt).toBe(true);

  await userEvent.keyboard('{Escape}');
  await page.getByRole('dialog').getByRole('button', { name: 'Close' }).first().click();
  await button(/^Change Focus/).click();
  // While the dialog fades out, its tags are still on the page.
  const menu = page.getByRole('group', { name: 'Change Focus' });
  await menu.getByRole('button', { name: 'Home' }).click();
  // The filter leaves the added thought to be shown, and its new key starts the rotation at the
  // first match.
  await expect.poll(() => shown()?.textContent).toContain('Slow is a speed');
});

test('a double click deletes only one thought, which undo brings back', async () => {
  // So many that the list below the pressed button still fills the dialog.
  const ids = [...'abcdefghijkl'];
  store(
    THOUGHTS,
    ids.map((id) => thought(id)),
  );
  await render(<CognitiveReframer />);
  await button('Edit').click();
  // Waits until the dialog stands still.
  await button('Delete: No a').hover();
  // The place is measured once, so the second press hits whatever has moved up under the pointer.
  const { x, y } = button('Delete: No a').element().getBoundingClientRect();
  for (const clickCount of [1, 2]) {
    await mouse.press(x + 5, y + 5, clickCount);
    await mouse.lift(x + 5, y + 5, clickCount);
    // Waiting here makes sure that the row is gone before the second press, which then lands on
    // the next thought.
    await expect.element(button('Delete: No a')).not.toBeInTheDocument();
  }
  await button('Undo').click();
  // The arrays have to agree in length and order, so "a" must be back in front and no other
  // thought may be missing.
  await expect.poll(() => read(THOUGHTS)).toMatchObject(ids.map((id) => ({ id })));
});

// Each case gives the user's own thoughts, the language the presets should have afterwards, and
// the filter that should remain.
test.each([
  ['a list of presets alone is translated', [], 'en', ['__ALL__']],
  [
    'a list with a thought of the user is not translated',
    [thought('own', 'Own')],
    'zh-CN',
    ['🛌 躺平'],
  ],
])('when the language changes, %s', async (_rule, own, language, filter) => {
  await i18n.changeLanguage('zh-CN');
  // One preset is missing and the order is turned round, so putting back the full default list
  // would not pass.
  const presets = getPresetThoughts('zh-CN').slice(1).reverse();
  store(THOUGHTS, [...presets, ...own]);
  store(FILTER, ['🛌 躺平']);
  await render(<CognitiveReframer />);
  await i18n.changeLanguage('en');
  const expected = getPresetThoughts(language).slice(1).reverse();
  await expect.poll(() => read(THOUGHTS)).toEqual([...expected, ...own]);
  expect(read(FILTER)).toEqual(filter);
});

// Only "a" has no tag but "Work". Moving gives it the default tag, deleting removes it, and
// cancelling leaves all three as they were; "b" and "c" just lose "Work" in the first two cases.
test.each([
  ['Move to Default', { a: ['🧘 General'], b: ['Home'], c: ['Home', 'Rest'] }],
  ['Delete Thoughts', { b: ['Home'], c: ['Home', 'Rest'] }],
  ['Cancel', { a: ['Work'], b: ['Work', 'Home'], c: ['Home', 'Work', 'Rest'] }],
])('a tag that is the only one of some thought is deleted with "%s"', async (choice, expected) => {
  store(THOUGHTS, [
    thought('a', 'Work'),
    thought('b', 'Work', 'Home'),
    thought('c', 'Home', 'Work', 'Rest'),
  ]);
  await render(<CognitiveReframer />);
  await button('Edit').click();
  await button('Manage Tags: Edit').click();
  // The tag wiggles, so Playwright would wait for ever until it stands still.
  await button('Delete: Work').click({ force: true });
  await expect.element(page.getByText('This tag is the only one for 1 thoughts.')).toBeVisible();
  await button(choice).click();
  // Pairs of id and tags become an object below, so a deleted thought shows as a missing key.
  const tags = () =>
    read(THOUGHTS).map(({ id, tags }: { id: string; tags: string[] }) => [id, tags]);
  await expect.poll(() => Object.fromEntries(tags())).toEqual(expected);
});

test('a tag that is renamed like another tag is merged with it', async () => {
  store(THOUGHTS, [thought('a', 'Work'), thought('b', 'Work', 'Home')]);
  await render(<CognitiveReframer />);
  await button('Edit').click();
  await button('Manage Tags: Edit').click();
  await button('Work').click({ force: true });
  await page.getByRole('textbox', { name: 'New name for this tag' }).fill('Home');
  await userEvent.keyboard('{Enter}');
  // "b" had both tags and must end with a single "Home", not with two.
  await expect.poll(() => read(THOUGHTS)).toMatchObject([{ tags: ['Home'] }, { tags: ['Home'] }]);
});

test('a press in the middle of a new name does not end it, and the end of renaming saves it', async () => {
  store(THOUGHTS, [thought('a', 'Work')]);
  await render(<CognitiveReframer />);
  await button('Edit').click();
  await button('Manage Tags: Edit').click();
  await button('Work').click({ force: true });
  const name = page.getByRole('textbox', { name: 'New name for this tag' });
  await name.fill('Ho');
  // The press takes the focus out of the half-typed name and opens a question. Cancelling it has
  // to give the focus back, or the "me" typed below would not complete "Ho".
  await button('Restore Defaults').click();
  await button('Cancel').click();
  await expect.element(name).toHaveFocus();
  await userEvent.keyboard('me');
  // No Enter is pressed, so ending the edit mode alone has to save the name.
  await button('Manage Tags: Done').click();
  await expect.poll(() => read(THOUGHTS)).toMatchObject([{ tags: ['Home'] }]);
});

test('a tag of the presets can be renamed, and keeps its new name in another language', async () => {
  await render(<CognitiveReframer />);
  await button('Edit').click();
  await button('Manage Tags: Edit').click();
  await button('🛌 Rest').click({ force: true });
  await page.getByRole('textbox', { name: 'New name for this tag' }).fill('Evening');
  await userEvent.keyboard('{Enter}');
  const tags = () => new Set(read(THOUGHTS).flatMap(({ tags }: { tags: string[] }) => tags));
  await expect.poll(tags).toContain('Evening');
  await i18n.changeLanguage('zh-CN');
  await expect.element(button('Evening')).toBeVisible();
  // The stored thoughts still carry the new name, so the change of language has not put the
  // preset's tag back.
  expect(tags()).toContain('Evening');
});

test('the tags of a half-written thought come back after its window was closed', async () => {
  // The names match the draft keys of the dialog. A draft is a text, so the list of tags is JSON
  // within JSON.
  const drafts = { 'nefo-reframer-draft:neg': 'I am', 'nefo-reframer-draft:tags': '["Home"]' };
  const closed = 'nefo-closed-page-1';
  // Stands for what a closed window left behind; the new page has to take it over.
  store(closed, drafts);
  await render(<CognitiveReframer />);
  await button('Edit').click();
  await expect.element(button('Home')).toHaveAttribute('aria-pressed', 'true');
  // The other field is filled from the draft already, so this one is enough to send the thought.
  await page.getByLabelText('Empowered Reframe').fill('I am');
  await userEvent.keyboard('{Enter}');
  // Without an unsent thought, a window that closes has nothing to leave to the next one.
  await expect.poll(() => Object.keys(sessionStorage)).toEqual([]);
  // The drafts were taken over, so their old record must not remain for yet another window.
  expect(localStorage).not.toHaveProperty(closed);
});

test('an emptied library stays empty, and the presets are shown until it has thoughts again', async () => {
  // An empty list is not the same as nothing stored: it means that the user has removed
  // everything.
  store(THOUGHTS, []);
  // Only the timers are replaced, so `Date` goes on as usual.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'setTimeout', 'clearTimeout'] });
  const passTime = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
  await render(<CognitiveReframer />);
  const [first, second, third] = getPresetThoughts('en').map(({ pos }) => pos);
  expect(shown()?.textContent).toContain(first);
  // A turn takes 6000 ms and the fade 300 ms, so the text changes at 6300 ms: not yet at 6299, but
  // one later.
  await passTime(6299);
  expect(shown()?.textContent).toContain(first);
  await passTime(1);
  expect(shown()?.textContent).toContain(second);
  // A press goes on at once, without waiting for a timer.
  await page.getByTitle('Tap for next shift').click();
  expect(shown()?.textContent).toContain(third);
  vi.useRealTimers();

  await button('Edit').click();
  await expect.element(page.getByText('Library empty.')).toBeVisible();
  // The presets were only shown, never written into the library.
  expect(read(THOUGHTS)).toEqual([]);
  await button('Restore Defaults').click();
  await button('Confirm').click();
  await expect.poll(() => read(THOUGHTS)).toMatchObject(getPresetThoughts('en'));
});
