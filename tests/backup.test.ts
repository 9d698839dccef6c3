import { expect, test } from 'vitest';
import { openApplication } from './application';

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
  for (const [key, value] of Object.entries(records)) {
    expect(stored[key]).toBe(JSON.stringify(value));
  }
  expect(stored).not.toHaveProperty('tavrin-import');
});
