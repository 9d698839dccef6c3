import { startDesktop } from '../app/shell/runtime/startDesktop';

/** Starts the desktop application with these records, and waits until its main window can be used. */
export async function openDesktop(records: Record<string, unknown>) {
  const desktop = await startDesktop({ records });
  const main = await desktop.window('index.html');
  await main.page.locator('[data-board-mention=input]').first().waitFor();
  return { desktop, main };
}
