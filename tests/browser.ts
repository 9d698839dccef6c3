import type { LaunchOptions } from 'playwright';
import { findChromium } from '../scripts/setup.mjs';

export const BROWSER: LaunchOptions = {
  executablePath: findChromium(),
  args: [
    // Nothing that a test does leaves this machine.
    '--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE localhost, EXCLUDE 127.0.0.1',
    // As in the desktop application, a page from a file may load what lies beside it.
    '--allow-file-access-from-files',
  ],
};
