/*
 * Packs the desktop application for users: builds the shell and its native parts into
 * `.cache/desktop`, then runs electron-builder with the command's own arguments and passes on its
 * exit code.
 */
import { spawnSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { installPackages, stop } from './setup.mjs';

installPackages();

const words = process.argv.slice(2);
// Stops before the long build for `--mac`, `--macos`, `-m` and `-o`.
if (process.platform !== 'darwin' && words.some((word) => /^(--mac(os)?|-[mo])$/.test(word))) {
  stop('Only a Mac can pack Tavrin for macOS, since nothing else compiles its native parts.');
}

const { buildShell } = await import('./buildShell.mjs');
const { runnerImport } = await import('vite');
const { module } = await runnerImport('./scripts/nativeFiles.ts');
await buildShell('.cache/desktop');
// Must follow `buildShell`, which clears the folder around it.
await module.buildNativeFiles('.cache/desktop/shell/native');

// The packer brings three hundred packages that nothing else needs, so it is fetched only here.
const packer = 'npm exec --yes --package=electron-builder@26.18.1 -- electron-builder';
/**
 * Takes the version that is installed, not a range from `package.json`.
 */
const { version } = JSON.parse(readFileSync('node_modules/electron/package.json', 'utf8'));
const options = `--config scripts/pack.json --config.electronVersion=${version}`;
const { status } = spawnSync(`${packer} ${options} ${words.join(' ')}`, {
  shell: true,
  stdio: 'inherit',
});
process.exit(status ?? 1);
