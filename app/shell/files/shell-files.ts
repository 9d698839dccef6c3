/*
 * Turns the fixed names in `NAMES` into full paths under one folder, keyed by what each file
 * holds.
 */
import { join } from 'node:path';

/**
 * Follows the keys of `NAMES`, so a new file needs an entry only there.
 */
export type ShellFiles = Record<keyof typeof NAMES, string>;

/** The paths of the files in which the shell remembers things, within the user's data folder. */
export function getShellFiles(folder: string): ShellFiles {
  const paths = Object.entries(NAMES).map(([file, name]) => [file, join(folder, name)]);
  return Object.fromEntries(paths);
}

/**
 * With another name here, the shell no longer finds what it stored under the old one.
 */
const NAMES = {
  preferences: 'desktop-preferences.json',
  mainWindowState: 'main-window-state.json',
  quickAddWindowState: 'quick-add-window-state.json',
  quickAddText: 'quick-add-text.json',
  waitingCommands: 'waiting-commands.json',
  mcpServers: 'mcp-servers.json',
  mcpBridge: 'tavrin-mcp-bridge.json',
  dataSnapshot: 'tavrin-data-snapshot.json',
  widgets: 'widget-windows.json',
  widgetSnapshot: 'widget-snapshot.json',
  widgetLayouts: 'widget-layout-memory.json',
  edgeDock: 'edge-dock.json',
  reminderReceipts: 'desktop-reminder-receipts.enc',
  log: join('logs', 'desktop.log'),
};
