import { basename, dirname, resolve } from 'node:path';
import { build } from 'vite';

/**
 * Builds a program as a single file, which runs without installed packages.
 *
 * @param {string} entry
 * @param {string} file
 * @param {{
 *   target?: string,
 *   ssr?: import('vite').SSROptions,
 *   output?: import('vite').Rolldown.OutputOptions,
 * }} [options]
 */
export async function buildProgram(entry, file, { target = 'node20', ssr, output } = {}) {
  await build({
    configFile: false,
    logLevel: 'warn',
    ssr: { noExternal: true, ...ssr },
    build: {
      outDir: resolve(dirname(file)),
      emptyOutDir: false,
      minify: false,
      target,
      ssr: entry,
      rolldownOptions: { output: { entryFileNames: basename(file), ...output } },
    },
  });
}
