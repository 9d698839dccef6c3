/*
 * Generates the API documents by running their source module through Vite. A build emits them as
 * assets, while the development server writes them anew for each request, so edits show at once.
 * The preview server only rewrites the short address, as the built files exist by then.
 */
import { type Plugin, runnerImport } from 'vite';

const SOURCE = './app/site/cloud-api/documents.ts';
const FILES = /^\/(?:cloud-api(?:-docs)?\.html|openapi\.json|MCP\.md|API_CHANGELOG\.md)$/;
const TYPES: Record<string, string> = { html: 'text/html', json: 'application/json' };

/** Publishes the documents about the task API, which are generated from the server's own rules. */
export function apiDocuments(): Plugin {
  const write = async () => {
    const { module } =
      await runnerImport<typeof import('../../app/site/cloud-api/documents.ts')>(SOURCE);
    return module.writeDocuments();
  };
  return {
    name: 'tavrin-api-documents',
    async generateBundle() {
      for (const [fileName, source] of Object.entries(await write())) {
        this.emitFile({ type: 'asset', fileName, source });
      }
    },
    configurePreviewServer: ({ middlewares }) =>
      void middlewares.use((request, _response, next) => {
        request.url = leadToPage(request.url);
        next();
      }),
    configureServer: ({ middlewares }) =>
      void middlewares.use(async (request, response, next) => {
        const path = leadToPage(request.url)?.split('?')[0] ?? '';
        if (!FILES.test(path)) return next();
        try {
          const text = (await write())[path.slice(1)];
          // Markdown files have no entry in `TYPES`, so they get the fallback.
          const type = TYPES[path.split('.').at(-1) ?? ''] ?? 'text/markdown';
          response.setHeader('content-type', `${type}; charset=utf-8`).end(text);
        } catch (error) {
          next(error);
        }
      }),
  };
}

/**
 * Turns `/cloud-api?x=1` into `/cloud-api.html?x=1`. The lookahead keeps `/cloud-api-docs.html`
 * unchanged.
 */
const leadToPage = (url?: string) => url?.replace(/^\/cloud-api(?=$|\?)/, '/cloud-api.html');
