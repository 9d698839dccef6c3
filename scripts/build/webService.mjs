import { runnerImport } from 'vite';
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
