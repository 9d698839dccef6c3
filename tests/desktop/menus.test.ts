/*
 * Compares the tray and application menus as text, then operates the application through them.
 * read turns a menu with its submenus into one line, so that a whole menu fits in one expected
 * string and a change of order, shortcut or tick shows up. The second test keeps the main window
 * hidden and handles widgets, language and quitting from the menus alone.
 */
import { expect, test } from 'vitest';
import type { MenuItem } from '../../app/shell/runtime/desktopRuntime';
import { openDesktop } from './openDesktop';

/** Returns a menu as one line of text, with the shortcuts in brackets. */
function read(items: readonly MenuItem[]): string {
  const texts = items.map(({ type, role, label, accelerator, checked, submenu }) => {
    if (type === 'separator') return '|';
    const keys = accelerator && `[${accelerator}]`;
    // Items without a label appear by their role, such as "quit". Parts that are missing or false
    // drop out, so an unticked item without a shortcut is just its name.
    return [checked && '✓', label ?? role, keys, submenu && `(${read(submenu)})`]
      .filter(Boolean)
      .join(' ');
  });
  // A separator between two items loses its commas: "Settings…, |, Quit" becomes "Settings… |
  // Quit". One at the start or end, or two in a row, keeps a comma and so shows in the comparison.
  return texts.join(', ').replaceAll(', |,', ' |');
}

test('tray and menu are in the user’s language and follow the platform’s conventions', async () => {
  const mac = await openDesktop({ locale: 'en-GB' });
  expect(read(mac.trayMenu())).toBe(
    'Open Main Window [Alt+A] | Desktop Notes [Alt+N], Quick Add Task [Alt+J], ' +
      'Brain Dump [Alt+B], Focus Timer [Alt+F], Board [Alt+V], Calendar [Alt+C], Sidebar, ' +
      'Dynamic Island, ✓ Keep Widgets on Top, Settings… | Close All Widgets | Quit',
  );
  expect(read(mac.applicationMenu())).toBe(
    'Tavrin (About Tavrin | Settings… [Command+,] | services | hide, hideOthers, unhide | quit), ' +
      'File (close), Edit (undo, redo | cut, copy, paste, pasteAndMatchStyle, delete | selectAll), ' +
      'View (togglefullscreen), Window (minimize, zoom, Open Main Window | front)',
  );

  // Here Sidebar and Dynamic Island are not in the tray, the settings use Control, and quit stands
  // under File, as there is no menu named after the application.
  const windows = await openDesktop({ platform: 'win32', locale: 'zh-CN' });
  expect(read(windows.trayMenu())).toBe(
    '打开主界面 [Alt+A] | 桌面便签 [Alt+N], 快速新增任务 [Alt+J], Brain Dump [Alt+B], ' +
      '专注时钟 [Alt+F], Board [Alt+V], 日历 [Alt+C], ✓ 小组件默认置顶, 设置… | 关闭全部小组件 | 退出',
  );
  expect(read(windows.applicationMenu())).toBe(
    'File (设置… [Control+,] | quit), Edit (undo, redo | cut, copy, paste, delete | selectAll), ' +
      'View (togglefullscreen), Window (minimize, zoom, 打开主界面)',
  );
});

test('the tray controls all windows while the main window is hidden', async () => {
  const desktop = await openDesktop();
  const main = await desktop.window('index.html');
  await desktop.pass(1000);
  await main.close();

  await desktop.chooseInTray('Board');
  const board = await desktop.window('type=board');
  expect(board.alwaysOnTop).toBe(true);
  await desktop.chooseInTray('Keep Widgets on Top');
  expect(board.alwaysOnTop).toBe(false);
  board.minimize();
  // The names are a path: first the submenu, then the open window in it.
  await desktop.chooseInTray('Open Widgets', 'Tavrin · Board');
  expect(board.visible).toBe(true);

  await main.page.evaluate(() =>
    window.desktopBridge?.settingsUpdatePreferences?.({ language: 'zh-CN' }),
  );
  // The text begins with the comma before the item, so a tick would break the match. This also
  // shows that the switch made above outlasts the change of language.
  expect(read(desktop.trayMenu())).toContain(', 小组件默认置顶, 设置… | 关闭全部小组件 | 已打开');
  await desktop.chooseInTray('关闭全部小组件');
  // The one that remains is the hidden main window.
  await expect.poll(desktop.windows).toHaveLength(1);
  expect(desktop.trayMenu().find(({ label }) => label === '关闭全部小组件')?.enabled).toBe(false);
  await desktop.chooseInMenu('Window', '打开主界面');
  expect(main.visible).toBe(true);
  await desktop.chooseInTray('退出');
  await desktop.ended;
});
