import { build, runnerImport } from 'vite';
import { answerRequest } from '../../app/api/answerRequest.mjs';

/**
 * Answers what pages ask about other sites, at the pages' own address. The file exports the `handler`,
 * and is loaded when somebody asks.
 *
 * @returns {import('vite').Plugin}
 */
export function webService(/** @type {string} */ file) {
  /** @type {ReturnType<typeof runnerImport<typeof import('../../app/api/handler.ts')>> | undefined} */
  let loading;

  /** @type {import('vite').Connect.NextHandleFunction} */
  const serve = async (request, response, next) => {
    if (!request.url?.startsWith('/api/')) return next();
    try {
      loading ??= runnerImport(file);
      await answerRequest((await loading).module.handler, request, response);
    } catch (error) {
      next(error);
    }
  };
  return {
    name: 'tavrin-web-service',
    configureServer: ({ middlewares }) => void middlewares.use(serve),
    configurePreviewServer: ({ middlewares }) => void middlewares.use(serve),
  };
}

/** Writes the same service as one file for Node.js, which needs no packages. */
export async function buildWebService(/** @type {string} */ folder) {
  await build({
    configFile: false,
    logLevel: 'warn',
    ssr: { noExternal: true },
    build: {
      outDir: folder,
      emptyOutDir: false,
      minify: false,
      target: 'node20',
      ssr: 'app/api/serve.ts',
      rolldownOptions: { output: { entryFileNames: 'web-service.mjs' } },
    },
  });
}
