import { startDesktop } from '../app/shell/runtime/startDesktop';

/** The desktop application with these records, once its main window takes typing. */
export async function openDesktop(records: Record<string, unknown>) {
  const desktop = await startDesktop({ records });
  const main = await desktop.window('index.html');
  await main.page.locator('[data-board-mention=input]').first().waitFor();
  return { desktop, main };
}
