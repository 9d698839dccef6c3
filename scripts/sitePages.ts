/*
 * Renders the pages of the web site from one source module as a Vite plugin. In a build, the pages
 * are virtual HTML inputs, which resolveId claims and load renders. The development server renders
 * a page for each request, while the preview server only leads addresses to the built files.
 */
import { resolve } from 'node:path';
import { type Connect, type Plugin, runnerImport } from 'vite';
import { readSitePath, SITE_PATHS } from '../app/site/paths.ts';

const SOURCE = './app/site/pages.tsx';

/** Writes the pages of the web site, which hold their text themselves and read well without scripts. */
export function sitePages(): Plugin {
  const root = resolve('app');
  // These names are absolute and serve as input, as id and as key in load, so they must stay the
  // same in all three.
  const files = new Map(SITE_PATHS.map((path) => [`${root}${path}.html`, path]));
  let source: Promise<typeof import('../app/site/pages.tsx')> | undefined;

  const render = async (path: (typeof SITE_PATHS)[number]) => {
    // Keeps the promise, not the module, so pages that render at the same time share one import.
    source ??= runnerImport<Awaited<NonNullable<typeof source>>>(SOURCE).then(
      ({ module }) => module,
    );
    return (await source).renderPage(path);
  };
  const leadToFile: Connect.NextHandleFunction = (request, _response, next) => {
    const [address = '', query = ''] = (request.url ?? '').split('?');
    const path = readSitePath(address);
    if (path) request.url = `${path}.html?${query}`;
    next();
  };

  return {
    name: 'tavrin-site-pages',
    config: (_config, { command }) =>
      command === 'build' ? { build: { rolldownOptions: { input: [...files.keys()] } } } : {},
    configResolved({ env }) {
      // The pages read the settings from the environment, wherever they were made.
      for (const [name, value] of Object.entries(env)) {
        // A variable that is already set in the environment wins.
        if (name.startsWith('VITE_')) process.env[name] ??= value;
      }
    },
    buildStart() {
      source = undefined;
    },
    resolveId: (id) => (files.has(id) ? id : null),
    load(id) {
      const path = files.get(id);
      return path && render(path);
    },
    configurePreviewServer: (server) => void server.middlewares.use(leadToFile),
    configureServer(server) {
      server.middlewares.use(async (request, response, next) => {
        const path = readSitePath((request.url ?? '').split('?')[0] ?? '');
        if (!path) return next();
        try {
          // Forgets the module, so that the next render imports the source anew.
          source = undefined;
          const html = await server.transformIndexHtml(`${path}.html`, await render(path));
          response.setHeader('content-type', 'text/html').end(html);
        } catch (error) {
          next(error);
        }
      });
    },
  };
}
