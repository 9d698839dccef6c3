/*
 * Installs what the tests need, then runs the checks and the tests, and stops at the first
 * failure.
 */
import { spawnSync } from 'node:child_process';
import { installChromium, installNginx, installPackages } from './setup.mjs';

installPackages();
installChromium();
installNginx();

for (const command of ['npm run --silent check', 'npx vitest run']) {
  const { status } = spawnSync(command, { shell: true, stdio: 'inherit' });
  if (status !== 0) process.exit(status ?? 1);
}
