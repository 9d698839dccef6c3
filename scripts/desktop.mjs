/*
 * Starts the desktop application for development, in Electron if that is installed, otherwise
 * through `run.mjs` and `dev/desktop.ts`. Modules that need packages are imported only after
 * `installPackages()`.
 */
import { spawn } from 'node:child_process';
import { existsSync } from 'node:fs';
import { installPackages } from './setup.mjs';

installPackages();

if (existsSync('node_modules/electron/path.txt')) await runElectron();
else {
  console.log(
    'Chromium shows the windows. `npx install-electron` brings Electron in its place ' +
      '(with Node.js 22.12 or newer), which keeps records of its own.\n',
  );
  // Goes before the user's own arguments, so `run.mjs` finds the program at index 2.
  process.argv.splice(2, 0, 'dev/desktop.ts');
  await import('./run.mjs');
}

async function runElectron() {
  const { createServer, runnerImport } = await import('vite');
  const { buildShell } = await import('./buildShell.mjs');
  const { module } = await runnerImport('./scripts/nativeFiles.ts');
  const folder = '.cache/desktop';
  await buildShell(folder);
  // Must follow `buildShell`, which deletes the whole `shell` folder.
  module.copyNativeSources(`${folder}/shell/native`);
  // Page storage belongs to an address with its port, so another port would show none of the records.
  const server = await createServer({ server: { strictPort: true } });
  await server.listen().catch(() => console.log('Pages come from the server that runs already.'));
  const electron = spawn('npx', ['electron', folder], { stdio: 'inherit', shell: true });
  // The code is null when a signal ended Electron, which counts as a failure.
  electron.on('exit', (code) => process.exit(code ?? 1));
}
