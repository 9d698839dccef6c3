import { createHash } from 'node:crypto';
import type { Plugin } from 'vite';
import { readModulePath } from '../../app/src/dashboard/standalone/modulePath.ts';
import { EMBED_SCRIPTS } from '../../app/src/records/media/mediaHosts.ts';

const ANYWHERE = 'https: http: data: blob:';
const CHARSET = '<meta charset="utf-8">';
const INLINE_SCRIPT = /<script>([\s\S]*?)<\/script>/g;
/** The small windows of the desktop application, which load nothing from other sites. */
const WINDOWS = /\/(?:quick-add|settings)\.html$/;
/** The dock of the desktop application, which only loads encrypted content from other sites. */
const DOCK = /\/edge\.html$/;

/**
 * Allows a page its own scripts and those of the players that it names, but none from a stored
 * record. Cards may show pictures, players and pages from everywhere.
 */
export function contentPolicy(): Plugin {
  return {
    name: 'tavrin-content-policy',
    apply: (_config, { command, isPreview }) => command === 'build' || isPreview === true,
    transformIndexHtml: { order: 'post', handler: addPolicy },
    configurePreviewServer({ middlewares }) {
      middlewares.use(({ originalUrl = '' }, response, next) => {
        response.setHeader('x-content-type-options', 'nosniff');
        const [path = ''] = originalUrl.split('?');
        // Only a header can forbid other sites to show the page. They may only show single modules.
        if (!readModulePath(path)?.embedded) {
          response.setHeader('content-security-policy', "frame-ancestors 'none'");
        }
        next();
      });
    },
  };
}

function addPolicy(html: string, { path }: { path: string }): string {
  const hashes = [...html.matchAll(INLINE_SCRIPT)].map(
    ([, script = '']) => `'sha256-${createHash('sha256').update(script).digest('base64')}'`,
  );
  const players = Object.values(EMBED_SCRIPTS).map((script) => new URL(script).origin);
  const kinds = DOCK.test(path)
    ? [
        "img-src 'self' data: blob: https:",
        "media-src 'self' blob: https:",
        "connect-src 'self' https: wss: ws:",
        'frame-src https:',
      ]
    : ['img', 'media', 'frame', 'connect'].map((kind) => `${kind}-src 'self' ${ANYWHERE}`);
  const outside = [
    `script-src 'self' ${[...hashes, ...players].join(' ')}`,
    "worker-src 'self' blob:",
    ...kinds,
  ];
  const policy = [
    "default-src 'self'",
    ...(WINDOWS.test(path) ? [] : outside),
    "style-src 'self' 'unsafe-inline'",
    "object-src 'none'",
    "base-uri 'self'",
  ];
  const tag = `<meta http-equiv="Content-Security-Policy" content="${policy.join('; ')}">`;
  return html.replace(CHARSET, `${CHARSET}\n    ${tag}`);
}
