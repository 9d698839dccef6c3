import type { LaunchOptions } from 'playwright';
import { findChromium } from '../scripts/setup.mjs';

export const BROWSER: LaunchOptions = {
  executablePath: findChromium(),
  args: [
    // No host name resolves, so that no test reaches another machine.
    '--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE localhost, EXCLUDE 127.0.0.1',
    // As in the desktop application, a page from a file may load other files.
    '--allow-file-access-from-files',
  ],
};
