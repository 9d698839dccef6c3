import { spawnSync } from 'node:child_process';
import { installChromium, installPackages } from './setup.mjs';

installPackages();
installChromium();

for (const command of ['npm run --silent check', 'npx vitest run']) {
  const { status } = spawnSync(command, { shell: true, stdio: 'inherit' });
  if (status !== 0) process.exit(status ?? 1);
}
