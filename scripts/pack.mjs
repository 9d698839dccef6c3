import { spawnSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { installPackages } from './setup.mjs';

installPackages();

const { buildShell } = await import('./buildShell.mjs');
const { runnerImport } = await import('vite');
const { module } = await runnerImport('./scripts/nativeFiles.ts');
await buildShell('.cache/desktop');
await module.buildNativeFiles('.cache/desktop/shell/native');

// Three hundred packages that nobody else needs come only here.
const packer = 'npm exec --yes --package=electron-builder@26.18.1 -- electron-builder';
const { version } = JSON.parse(readFileSync('node_modules/electron/package.json', 'utf8'));
const systems = process.argv.slice(2).join(' ');
const options = `--config scripts/pack.json --config.electronVersion=${version}`;
const { status } = spawnSync(`${packer} ${options} ${systems}`, { shell: true, stdio: 'inherit' });
process.exit(status ?? 1);
