import { resolve } from 'node:path';
import { build } from 'vite';

/** Writes the server for assistants as one file, which any Node.js runs without further packages. */
export async function buildMcpServer(/** @type {string} */ folder) {
  await build({
    configFile: false,
    logLevel: 'warn',
    ssr: { noExternal: true },
    build: {
      outDir: resolve(folder),
      emptyOutDir: true,
      minify: false,
      target: 'node20',
      ssr: 'app/mcp/tavrin-server.ts',
      rolldownOptions: { output: { format: 'cjs', entryFileNames: 'tavrin-server.cjs' } },
    },
  });
}
