/*
 * Checks that nothing the user wrote is lost or mixed up when the page's storage has no room left.
 * Each test opens the page with its records, fills the storage at a chosen moment, acts, and then
 * makes room again. That moment matters: filled too early or too late, the write under test would
 * find room or would not be the one that fails. Results are read from the page or straight from
 * the stored list.
 */
import { expect, test } from 'vitest';
import { openApplication } from './application';
import { fillStorage } from './page/fillStorage';
import { freeStorage } from './words/user';

const createdAt = '2026-09-17T08:00:00.000Z';

test('with a full storage, each list can be emptied, for good only if the user agrees', async () => {
  const { openWindow } = await openApplication({
    records: {
      'nefo-tasks': [{ id: 1, text: 'Water the plants', createdAt, done: true }],
      'nefo-archived-tasks': [{ id: 2, text: 'Call Ada '.repeat(99), createdAt }],
      'nefo-pasteboard': [{ id: 3, type: 'text', content: 'Paint the kitchen green', createdAt }],
    },
  });
  const page = await openWindow('/');
  const card = page.getByRole('article');
  await card.waitFor();
  // Waits until the card is shown, so that the page has opened with room to spare.
  await page.evaluate(fillStorage);

  // The refusal comes first, because the card has to survive it to be deleted in the second round.
  for (const agrees of [false, true]) {
    // Waits for the dialog before the click that causes it, so that it cannot be missed.
    const question = page.waitForEvent('dialog');
    await card.getByRole('button', { name: 'More' }).click();
    // The click does not end before the question is answered.
    const press = page.getByRole('menuitem', { name: 'Delete' }).click();
    const dialog = await question;
    expect(dialog.message()).toBe('There is no room left in the trash. Delete it for good?');
    await (agrees ? dialog.accept() : dialog.dismiss());
    await press;
    expect(await card.count()).toBe(agrees ? 0 : 1);
  }

  // The deletion has freed some room, so the storage is filled once more.
  await page.evaluate(fillStorage);
  const clear = page.getByRole('button', { name: 'Clear Completed' });
  await clear.click();
  await page.getByRole('button', { name: 'Storage Map' }).click();
  const archived = page.getByRole('listitem').filter({ hasText: 'Archived Tasks' });
  // The archived text is 9 × 99 = 891 characters long, so deleting it makes the room that clearing
  // the done task needs. The first click on "Clear Completed" leaves the button in place, and the
  // second one succeeds.
  await archived.getByRole('button', { name: 'Delete' }).click();
  await archived.getByRole('button', { name: 'Confirm' }).click();
  await page.keyboard.press('Escape');
  await clear.click();
  // The button disappears together with the last completed task.
  await clear.waitFor({ state: 'detached' });
});

test('a change of a task that no longer fits into the storage survives a reload', async () => {
  const { openWindow } = await openApplication({
    records: { 'nefo-tasks': [{ id: 1, text: 'Call Ada', createdAt }] },
  });
  const page = await openWindow('/brain-dump');
  const editor = page.getByRole('textbox', { name: 'Edit task' });
  await page.getByText('Call Ada').click();
  const edit = page.getByRole('button', { name: 'Edit task' });
  await edit.waitFor();
  // Filled before the editor opens: the page keeps a copy of an open text, and removes it when it
  // closes. That would make room for the change.
  await page.evaluate(fillStorage);
  await edit.press('Enter');
  await editor.waitFor();
  await page.keyboard.type(' about the flat and the garden');
  // Reloads while the change is still unsaved, so the words must come back from somewhere other
  // than the stored list.
  await page.reload();
  await expect.poll(() => editor.textContent()).toContain('about the flat and the garden');
  await page.getByText('Not saved: too little room').waitFor();

  // Taking out this entry makes enough room, and Enter then saves the text without any of it being
  // typed again.
  await page.evaluate(() => localStorage.removeItem('4194304-1'));
  await editor.press('Enter');
  await expect
    .poll(() => page.evaluate(() => localStorage.getItem('nefo-tasks')))
    .toContain('about the flat and the garden');
});

test('what is sent while storage is full stays apart from what is typed next', async () => {
  const task = { id: 1, text: 'Meet Ada', createdAt, dueDate: '2027-01-05' };
  const { openWindow } = await openApplication({ records: { 'nefo-tasks': [task] } });
  const page = await openWindow('/brain-dump');
  const readTasks = () => page.evaluate(() => JSON.parse(localStorage.getItem('nefo-tasks') ?? ''));

  await page.getByRole('textbox', { name: 'Capture a thought' }).click();
  await page.evaluate(fillStorage);
  await page.keyboard.type('Ring the plumber');
  // What ends the line loads after the first screen.
  await expect
    .poll(async () => {
      // Each try presses Enter again and reads the focused field. Exactly one line break has to
      // follow the text, as it parts what was sent from what is typed next.
      await page.keyboard.press('Enter');
      return page.evaluate(() => (document.activeElement as HTMLTextAreaElement).value);
    })
    .toBe('Ring the plumber\n');
  // On a phone, the last word is still being composed when the button is pressed.
  const keyboard = await page.context().newCDPSession(page);
  const send = page.getByRole('button', { name: 'Send' });
  for (const text of ['Rent', 'Train']) {
    const [selectionStart, selectionEnd] = [text.length, text.length];
    // Leaves the word in composition with the cursor at its end, which is 4 for "Rent". The click
    // on the button has to finish the word and send it.
    await keyboard.send('Input.imeSetComposition', { text, selectionStart, selectionEnd });
    await send.click();
  }
  await freeStorage(page);
  await send.click();
  const sent = ['Ring the plumber', 'Rent', 'Train'].map((text) => ({ text }));
  // The lists must have the same length, so three sends give three tasks, none joined or doubled,
  // in the order of typing and ahead of the older task.
  await expect.poll(readTasks).toMatchObject([...sent, task]);

  await page.getByText('Meet Ada').click();
  await page.getByRole('button', { name: 'Edit task' }).press('Enter');
  await page.getByRole('textbox', { name: 'Edit task' }).waitFor();
  await page.keyboard.type(' at the station');
  // Filled after the words are typed, so that it is the Enter below that finds no room.
  await page.evaluate(fillStorage);
  await page.keyboard.press('Enter');
  await page.keyboard.type('Bring the key');
  await freeStorage(page);
  await page.keyboard.press('Enter');
  // The words typed after the failed save become a second line of the same task. Its id, creation
  // time and due date stay as they were, and so does its place at the end of the list.
  const text = 'Meet Ada at the station\nBring the key';
  await expect.poll(async () => (await readTasks()).at(-1)).toMatchObject({ ...task, text });
});
