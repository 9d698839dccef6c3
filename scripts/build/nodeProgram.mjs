import { basename, dirname, resolve } from 'node:path';
import { build } from 'vite';

/** Builds a program as a single file, which Node.js runs without installed packages. */
export async function buildNodeProgram(/** @type {string} */ entry, /** @type {string} */ file) {
  await build({
    configFile: false,
    logLevel: 'warn',
    ssr: { noExternal: true },
    build: {
      outDir: resolve(dirname(file)),
      emptyOutDir: false,
      minify: false,
      target: 'node20',
      ssr: entry,
      rolldownOptions: {
        output: { format: file.endsWith('.cjs') ? 'cjs' : 'es', entryFileNames: basename(file) },
      },
    },
  });
}
