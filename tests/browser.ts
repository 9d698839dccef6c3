import type { LaunchOptions } from 'playwright';
import { findChromium } from '../scripts/setup.mjs';

export const BROWSER: LaunchOptions = {
  executablePath: findChromium(),
  // Nothing that a test does leaves this machine.
  args: ['--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE localhost, EXCLUDE 127.0.0.1'],
};
