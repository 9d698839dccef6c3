import { runnerImport } from 'vite';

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
  const serve = async ({ url = '', method, headers }, response, next) => {
    if (!url.startsWith('/api/')) return next();
    try {
      loading ??= runnerImport(file);
      const { handler } = (await loading).module;
      const said = /** @type {Record<string, string>} */ (headers);
      const address = `http://${headers.host}${url}`;
      const answer = await handler(new Request(address, { method, headers: said }));
      response.writeHead(answer.status, Object.fromEntries(answer.headers));
      response.end(await answer.text());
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
