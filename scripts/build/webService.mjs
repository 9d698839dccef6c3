import { runnerImport } from 'vite';
import { answerRequest } from '../../app/api/answerRequest.mjs';

/**
 * Runs the web service at the pages' own address. `file` exports its `handler`, and is loaded with
 * the first request.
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
