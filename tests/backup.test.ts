/*
 * Sends backups out and in through the data panel. The first test compares what two separate
 * browsers hold in localStorage. The second puts two devices on one account, imports an old backup
 * on one of them and syncs back and forth, to see that the other device does not undo the restore.
 */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { openApplication } from './application';
import { register, signIn } from './signIn';

test('a backup restores exactly the same records in another browser', async () => {
  const createdAt = '2026-09-17T08:00:00.000Z';
  const records = {
    'nefo-tasks': [{ id: 1, text: '给植物浇水 🌱\n"daily"', done: false, createdAt }],
    'nefo-archived-tasks': [{ id: 'a-2', text: 'Tea', done: true, completedAt: createdAt }],
    'nefo-pasteboard': [{ id: 3, type: 'text', content: '<b>Cups</b>', createdAt }],
    'nefo-darkmode-v3': 'dark',
    'nefo-muted': true,
  };
  const here = await (await openApplication({ records })).openWindow('/?panel=data');
  await here.getByRole('button', { name: 'Export' }).click();
  const download = here.waitForEvent('download');
  await here.getByRole('button', { name: 'JSON Backup' }).click();
  const backup = await download;
  expect(backup.suggestedFilename()).toBe('tavrin-backup-2026-09-18.json');

  const there = await (await openApplication()).openWindow('/?panel=data');
  await there
    .getByLabel('Import')
    .last()
    .setInputFiles(await backup.path());
  await there.getByText('Data restored').waitFor();
  await there.getByRole('checkbox', { name: '给植物浇水' }).waitFor();
  const stored = await there.evaluate(() => ({ ...localStorage }));
  // The comparison is on the stored strings, so the order of the fields counts too, and plain
  // values keep their JSON form: dark is stored with its quotes.
  for (const [key, value] of Object.entries(records)) {
    expect(stored[key]).toBe(JSON.stringify(value));
  }
  expect(stored).not.toHaveProperty('tavrin-import');
});

const findTask = (page: Page, text: string) => page.getByRole('checkbox', { name: text });

const hasSynced = (page: Page) =>
  page.waitForFunction(() => localStorage.getItem('nefo-last-sync') !== null);

// Task 1 is older in the backup than on the devices, so replacing brings back Tea while merging
// keeps the newer Coffee. Task 2 has to return in both cases, although its deletion is recorded
// with a later time than the backup's edit.
test.each([
  ['Replace Local Data', 'Tea'],
  ['Merge Data', 'Coffee'],
])(
  'what "%s" brings back is still there after the other device has synced',
  async (choice, text) => {
    const email = `${crypto.randomUUID()}@x.example`;
    const updatedAt = '2026-09-17T08:00:00.000Z';
    // Gives id 1 the text Tea and id 2 the text Deleted, both last edited a day before the records
    // below.
    const backup = [1, 2].map((id) => ({ id, text: ['Tea', 'Deleted'][id - 1], updatedAt }));
    // Both devices know the deletion, and an edit from a clock that was ahead.
    const records = {
      'nefo-tasks': [{ id: 1, text: 'Coffee', updatedAt: '2026-09-18T11:00:00.000Z' }],
      'nefo-deleted-ids': { 'nefo-tasks': { 2: '2026-09-18T11:00:00.000Z' } },
    };
    const desk = await (await openApplication({ records })).openWindow();
    await register(desk, email);
    await hasSynced(desk);
    const phone = await (await openApplication()).openWindow();
    await signIn(phone, email);
    await findTask(phone, 'Coffee').waitFor();

    await desk.goto('/?panel=data');
    await desk
      .getByLabel('Import')
      .last()
      .setInputFiles({
        name: 'backup.json',
        mimeType: 'application/json',
        buffer: Buffer.from(JSON.stringify({ 'nefo-tasks': backup })),
      });
    await desk.getByRole('button', { name: choice }).click();
    await desk.getByText('Data restored').waitFor();
    await hasSynced(desk);
    await desk.goto('/');
    // The desk comes up twice, so that it also takes in whatever the phone has sent after its own
    // sync.
    for (const page of [desk, phone, desk]) {
      await expect
        .poll(async () => {
          // Clicks again on each poll, since one sync may run before the other device has
          // uploaded. The pattern also finds the button after a failed sync.
          await page.getByRole('button', { name: /Data Synced|Sync Error/ }).click();
          return findTask(page, 'Deleted').isVisible();
        })
        .toBe(true);
      await findTask(page, text).waitFor();
    }
  },
);
