import { onTestFinished } from 'vitest';
import { type DesktopOptions, startDesktop } from '../../app/shell/runtime/startDesktop';

/** Starts the desktop application with the pages built for tests, and ends it after the test. */
export async function openDesktop(options: DesktopOptions = {}) {
  const desktop = await startDesktop({ pages: '.cache/tests', ...options });
  onTestFinished(desktop.quit);
  return desktop;
}
