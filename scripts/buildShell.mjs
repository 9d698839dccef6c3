import { readFileSync, rmSync, writeFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { build } from 'vite';
import { buildProgram } from './build/buildProgram.mjs';
import { buildMcpServer } from './buildMcpServer.mjs';
import { writeUpdateFiles } from './updateFiles.mjs';

/** Builds all that Electron runs into a folder: pages, shell, and the bridge between them. */
export async function buildShell(/** @type {string} */ folder) {
  // Otherwise a build without updates would find the update files of the last one.
  rmSync(resolve(folder, 'shell'), { recursive: true, force: true });
  await build({ logLevel: 'warn', build: { outDir: resolve(folder, 'dist'), emptyOutDir: true } });
  // Built one by one, since the script that runs before a page must be a single file.
  for (const name of ['main', 'preload']) {
    await buildProgram(
      `app/shell/runtime/electron/${name}.ts`,
      resolve(folder, `shell/${name}.js`),
      { target: 'node22', ssr: { external: ['electron'] }, output: { format: 'cjs' } },
    );
  }
  await buildMcpServer(resolve(folder, 'mcp'));
  const { version } = JSON.parse(readFileSync('package.json', 'utf8'));
  writeUpdateFiles(resolve(folder, 'shell'), version);
  const about = { name: 'tavrin', productName: 'Tavrin', version, main: 'shell/main.js' };
  writeFileSync(resolve(folder, 'package.json'), JSON.stringify(about, null, 2));
}
