/*
 * Builds the pages and the MCP server, starts the desktop shell on them and then turns lines typed
 * in the terminal into calls on the running desktop. `obey` splits a line into a command and its
 * subject and picks the call. Lines are not queued: a new one is obeyed even while an earlier one
 * still waits. The process stays until `desktop.ended` resolves.
 */
import { mkdir } from 'node:fs/promises';
import { homedir } from 'node:os';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { build } from 'vite';
import type { MenuItem } from '../app/shell/runtime/desktopRuntime';
import { type Desktop, startDesktop } from '../app/shell/runtime/startDesktop';
import { buildMcpServer } from '../scripts/buildMcpServer.mjs';

const HELP = `
Chromium shows the windows. All else is pressed here:
  press Alt+A          a system-wide shortcut
  tray · tray Quit     shows the menu of the tray · chooses from it, with / before a submenu
  menu · menu File/…   the same for the application menu
  open                 what a click on the application's icon does
  answer 1             what the next dialog is to hear: a button, or where to save
  notification 0       presses a button of the last notification
  pictures             saves what every window shows
  quit`;

/** Runs the desktop application with Chromium, if Electron is not installed. */
export default async function runDesktop() {
  // The tool that runs this file sets the development mode, whose pages are slower.
  process.env.NODE_ENV = 'production';
  await build({ logLevel: 'warn' });
  await buildMcpServer('.cache/mcp');
  const { DISPLAY, WAYLAND_DISPLAY } = process.env;
  // Any system but macOS runs as `win32`, Linux too. There, the browser is headless if neither
  // display variable has a value.
  const desktop = await startDesktop({
    folder: join(homedir(), '.tavrin'),
    platform: process.platform === 'darwin' ? 'darwin' : 'win32',
    locale: Intl.DateTimeFormat().resolvedOptions().locale,
    headless: process.platform === 'linux' && !DISPLAY && !WAYLAND_DISPLAY,
    online: true,
  });
  console.log(HELP);

  const terminal = createInterface({ input: process.stdin });
  terminal.on('line', (line) => {
    // A failed command is only printed, so the session goes on. Without this, the rejection would
    // be unhandled and end the process.
    obey(desktop, line).catch((error: Error) => console.log(error.message));
  });
  // A listener replaces Node's own exit on a signal, so the desktop can quit in order. Since it
  // listens once, a second signal of the same kind ends the process at once.
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.once(signal, desktop.quit);
  await desktop.ended;
  // The open `terminal` keeps reading the standard input, which would keep the process alive.
  process.exit();
}

async function obey(desktop: Desktop, line: string) {
  // Words after the command are joined again, so labels may contain spaces: `menu File/New window`
  // becomes `File` and `New window`.
  const [command, ...words] = line.trim().split(' ');
  const subject = words.join(' ');
  switch (command) {
    case 'press':
      if (!(await desktop.press(subject))) console.log('Nothing listens to it.');
      return;
    case 'tray':
      if (subject) await desktop.chooseInTray(...subject.split('/'));
      else printMenu(desktop.trayMenu());
      return;
    case 'menu':
      if (subject) await desktop.chooseInMenu(...subject.split('/'));
      else printMenu(desktop.applicationMenu());
      return;
    case 'open':
      desktop.activate();
      return;
    case 'answer':
      // Digits alone become the number of a button, so `answer 1` gives 1. Anything else stays
      // text, such as a path.
      desktop.answerDialog(/^\d+$/.test(subject) ? Number(subject) : subject);
      return;
    case 'notification':
      // Without a number, `Number('')` gives 0. Without any notification, nothing happens.
      desktop.notifications().at(-1)?.choose(Number(subject));
      return;
    case 'pictures':
      await takePictures(desktop);
      return;
    case 'quit':
      await desktop.quit();
      return;
    default:
      console.log(HELP);
  }
}

function printMenu(items: readonly MenuItem[], indent = '  ') {
  for (const { type, label, role, accelerator = '', checked, enabled, submenu = [] } of items) {
    // An entry that is both checked and disabled shows only the check mark. A missing `enabled`
    // counts as enabled.
    const mark = checked ? ' ✓' : enabled === false ? ' (off)' : '';
    const text = type === 'separator' ? '─' : `${label ?? role}${mark}  ${accelerator}`;
    console.log(`${indent}${text.trimEnd()}`);
    printMenu(submenu, `${indent}  `);
  }
}

async function takePictures(desktop: Desktop) {
  const folder = '.cache/look';
  await mkdir(folder, { recursive: true });
  for (const { id, page } of desktop.windows()) {
    const path = join(folder, `window-${id}.png`);
    await page.screenshot({ path });
    console.log(path);
  }
}
