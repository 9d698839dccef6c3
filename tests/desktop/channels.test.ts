/*
 * Checks what passes between the desktop shell and its pages in both directions. The first test
 * sends commands from the shell to a window that is still loading, lets the shell's clock run and
 * answers the resulting notifications. The second starts from a page, which asks the shell for a
 * link's title, a file and the clipboard, and then tries the same call from an embedded frame.
 */
import { existsSync, mkdtempSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { fetchStandIn } from '../../dev/outsideSites';
import { openDesktop } from './openDesktop';

test('commands reach a main window that is still loading, and a notification tells the timer’s end', async () => {
  const desktop = await openDesktop({ openedAtLogin: true });
  const { shell, notifications } = desktop;
  const isRunning = () => shell.readRendererStorageItem('nefo-timer-active');
  await shell.sendCommandToMainWindow({ type: 'add-task', text: 'Buy milk' });
  await shell.sendCommandToMainWindow({ type: 'start-focus-timer', seconds: 600 });
  // The clock may move only once the timer runs. Otherwise part of the 600 seconds could pass
  // before its start, and no notification would be due.
  await expect.poll(isRunning).toBe(true);
  await desktop.pass(600_000);
  await expect.poll(notifications).toHaveLength(1);
  const [notice] = notifications();
  expect(notice).toMatchObject({
    title: 'Focus Done',
    actions: ['开始 10 分钟', '打开 SOS', '稍后提醒'],
  });

  // Actions are chosen by their place in the list above: 2 puts the reminder off, 0 starts ten
  // more minutes, and 1 opens a dialog in the main window, which stays hidden until then.
  notice?.choose(2);
  await desktop.pass(600_000);
  expect(notifications()[1]?.actions[2]).toBe('再次稍后提醒');

  await expect.poll(isRunning).toBe(false);
  notice?.choose(0);
  await expect.poll(isRunning).toBe(true);
  expect(desktop.windows()).toMatchObject([{ visible: false }]);

  notice?.choose(1);
  const { page } = await desktop.window('index.html');
  await page.getByRole('dialog').waitFor();
  await page.getByText('Buy milk').waitFor();
});

test('pages can save, copy and look up links through the desktop application, frames cannot', async () => {
  const records = { 'nefo-tasks': [{ id: 1, text: 'Buy milk', done: false }] };
  const desktop = await openDesktop({ records, fetchPublic: fetchStandIn });
  const { page } = await desktop.window('index.html');
  const board = page.locator('[data-dashboard-card=pasteboard]');
  // The address does not contain the title awaited below, so the title has to come from a lookup.
  await board.getByRole('textbox').first().fill('https://b23.tv/fern');
  await page.keyboard.press('Enter');
  await board.getByText('How to repot a fern').waitFor();

  await page.goto(`${page.url()}?panel=data`);
  const exportAs = async (name: string) => {
    await page.getByRole('button', { name: 'Export' }).click();
    await page.getByRole('button', { name }).click();
  };
  const file = join(mkdtempSync(join(tmpdir(), 'tavrin-')), 'notes.md');
  desktop.answerDialog(file);
  await exportAs('Markdown Document Readable');
  await expect.poll(() => existsSync(file) && readFileSync(file, 'utf8')).toContain('Buy milk');
  await exportAs('Copy Markdown');
  await expect.poll(desktop.clipboard).toContain('Buy milk');

  // The frame's window has the function too, so the call goes out and is refused because of its
  // sender. The await inside hands the refusal on to the test.
  const asked = page.evaluate(async () => {
    const frame = document.createElement('iframe');
    document.body.append(frame);
    await frame.contentWindow?.tavrinInvoke('clipboard:write-text', { text: 'Not yours' });
  });
  await expect(asked).rejects.toThrow('unknown_sender');
  expect(desktop.clipboard()).toContain('Buy milk');
});
