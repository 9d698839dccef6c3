/*
 * Renders the web site's pages from their TSX source and hands them to Vite as HTML files. In a
 * build, the page names become inputs, `resolveId` and `load` supply the rendered text, and the
 * finished HTML gets its styles put in. The dev server renders a page anew with each request,
 * while the preview server only rewrites addresses to the built files. Rendering and the crawler
 * files share one loaded copy of the source, held in `source`.
 */
import { resolve } from 'node:path';
import { type Connect, type Plugin, type Rolldown, runnerImport } from 'vite';
import { readSitePath, SITE_PATHS } from '../../app/site/paths.ts';

const SOURCE = './app/site/pages.tsx';

/** Builds the pages of the web site. They contain their text, and can be read without scripts. */
export function sitePages(): Plugin {
  const root = resolve('app');
  const files = new Map(SITE_PATHS.map((path) => [`${root}${path}.html`, path]));
  let source: Promise<typeof import('../../app/site/pages.tsx')> | undefined;

  // Keeps the promise rather than the module, so pages that load at the same time share one
  // import.
  const loadSource = () => {
    source ??= runnerImport<Awaited<NonNullable<typeof source>>>(SOURCE).then(
      ({ module }) => module,
    );
    return source;
  };
  // For a page `/x`, `/x?a=1` becomes `/x.html?a=1`. Other addresses pass unchanged.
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
      // The pages read their settings from the environment, even those that come from a file.
      for (const [name, value] of Object.entries(env)) {
        // A variable that the process has already wins over one from a file.
        if (name.startsWith('VITE_')) process.env[name] ??= value;
      }
    },
    buildStart() {
      source = undefined;
    },
    // Claims the page names, so they need no file on disk. Null leaves other ids to Vite.
    resolveId: (id) => (files.has(id) ? id : null),
    async load(id) {
      const path = files.get(id);
      return path && (await loadSource()).renderPage(path);
    },
    async generateBundle() {
      for (const [fileName, source] of Object.entries((await loadSource()).writeCrawlerFiles())) {
        this.emitFile({ type: 'asset', fileName, source });
      }
    },
    transformIndexHtml: {
      order: 'post',
      // Only a build passes a bundle, so pages of the dev server keep their links.
      handler: (html, { path, bundle }) =>
        bundle && readSitePath(path) ? includeStyles(html, bundle) : html,
    },
    configurePreviewServer: (server) => void server.middlewares.use(leadToFile),
    configureServer(server) {
      server.middlewares.use(async (request, response, next) => {
        const path = readSitePath((request.url ?? '').split('?')[0] ?? '');
        if (!path) return next();
        try {
          // Drops the loaded source, so an edited page shows its changes on the next request.
          source = undefined;
          const page = (await loadSource()).renderPage(path);
          const html = await server.transformIndexHtml(`${path}.html`, page);
          response.setHeader('content-type', 'text/html').end(html);
        } catch (error) {
          next(error);
        }
      });
    },
  };
}

/** Puts the styles into the page, which saves visitors a second request before they can read. */
export function includeStyles(html: string, bundle: Rolldown.OutputBundle): string {
  // `/assets/a.css` is looked up as `assets/a.css`, and a link without such an asset stays. A
  // function as the replacement keeps `$` in the styles literal.
  return html.replace(/<link rel="stylesheet"[^>]+href="\.?\/([^"]+)">/g, (link, file: string) => {
    const styles = bundle[file];
    return styles?.type === 'asset' ? `<style>${styles.source}</style>` : link;
  });
}
