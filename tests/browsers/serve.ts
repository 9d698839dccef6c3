import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build, type InlineConfig, type Plugin, preview } from 'vite';

export type Server = Awaited<ReturnType<typeof serve>>;

/** Builds the application and serves it. Errors in its pages are collected in `faults`. */
export async function serve() {
  // The runner of this file sets development mode, which the build would take over.
  process.env.NODE_ENV = 'production';
  const faults: string[] = [];
  const outDir = await mkdtemp(join(tmpdir(), 'tavrin-build-'));
  const config: InlineConfig = {
    mode: 'test',
    logLevel: 'warn',
    build: { outDir, emptyOutDir: true },
    plugins: [tellFaults(faults)],
  };
  await build(config);
  const server = await preview(config);
  const { origin } = new URL(server.resolvedUrls?.local[0] ?? '');
  return {
    origin,
    faults,
    async close() {
      await server.close();
      await rm(outDir, { recursive: true });
    },
  };
}

/** Makes each page send its errors to the server, since not every driver reports them. */
function tellFaults(faults: string[]): Plugin {
  return {
    name: 'tavrin-faults',
    transformIndexHtml: () => [
      { tag: 'script', children: `(${listen})()`, injectTo: 'head-prepend' },
    ],
    configurePreviewServer({ middlewares }) {
      middlewares.use('/faults', async (request, response) => {
        let text = '';
        for await (const part of request) text += part;
        faults.push(text);
        response.end();
      });
    },
  };
}

function listen() {
  const tell = (...words: unknown[]) => void navigator.sendBeacon('/faults', words.join(' '));
  addEventListener('error', ({ message, filename }) => tell(message, filename));
  addEventListener('unhandledrejection', ({ reason }) => tell(reason));
  addEventListener('securitypolicyviolation', ({ violatedDirective, blockedURI }) =>
    tell(violatedDirective, blockedURI),
  );
  console.error = tell;
  // An open alert would stop the page, since nothing here closes it.
  window.alert = () => {};
}
