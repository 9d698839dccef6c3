import { readdirSync, readFileSync } from 'node:fs';
import { extname } from 'node:path';
import tailwindcss from '@tailwindcss/vite';
import react from '@vitejs/plugin-react';
import { type Connect, defineConfig, type Plugin } from 'vite';
import { readSitePath } from './app/site/paths.ts';
import { readModulePath } from './app/src/dashboard/standalone/modulePath.ts';
import { standIns } from './dev/standIns.ts';
import { apiDocuments } from './scripts/build/apiDocuments.ts';
import { contentPolicy } from './scripts/build/contentPolicy.ts';
import { extension } from './scripts/build/extension.ts';
import { firstFrame } from './scripts/build/firstFrame.ts';
import { firstStyles } from './scripts/build/firstStyles.ts';
import { firstTexts } from './scripts/build/firstTexts.ts';
import { groupFirstScreen } from './scripts/build/groupFirstScreen.ts';
import { localeFiles, readLocale } from './scripts/build/localeFiles.ts';
import { phoneScripts } from './scripts/build/phoneScripts.ts';
import { sitePages } from './scripts/build/sitePages.ts';
import { versionRecord } from './scripts/build/versionRecord.ts';
import { webService } from './scripts/build/webService.mjs';

export default defineConfig(({ mode }) => ({
  root: 'app',
  envDir: '..',
  // The desktop application opens its pages from files. The site's have addresses at any depth.
  base: './',
  experimental: {
    renderBuiltUrl: (file, { hostId }) =>
      ['standalone.html', 'changelog.html'].includes(hostId) || readSitePath(`/${hostId}`)
        ? `/${file}`
        : undefined,
  },
  // The first with popovers, registered properties and `checkVisibility`, on which screens and styles rely.
  build: {
    target: ['chrome114', 'edge114', 'firefox128', 'safari17.4'],
    // All of them know it.
    modulePreload: { polyfill: false },
  },
  // React brings along what this package adds to older versions of it.
  resolve: { alias: { 'use-sync-external-store/shim': 'react' } },
  plugins: [
    react(),
    tailwindcss(),
    firstStyles(),
    pages(),
    firstFrame(),
    firstTexts(),
    groupFirstScreen(),
    versionRecord(),
    apiDocuments(),
    localeFiles(),
    sitePages(),
    phoneScripts(),
    contentPolicy(),
    extension(),
    mode !== 'production' && [standIns(), webService('./dev/outsideSites.ts')],
  ],
}));

/** Builds every page but the one for developers, and answers addresses with their pages. */
function pages(): Plugin {
  return {
    name: 'tavrin-pages',
    config: ({ root = '.' }, { command }) => {
      if (command !== 'build') return;
      const files = readdirSync(root).filter((file) => file.endsWith('.html'));
      const input = files
        .filter((file) => file !== 'controls.html')
        .map((file) => `${root}/${file}`);
      const assetFileNames = ({ names }: { names: string[] }) =>
        FONTS[names[0] ?? ''] ?? 'assets/[name]-[hash][extname]';
      return { build: { rolldownOptions: { input, output: { assetFileNames } } } };
    },
    configureServer: (server) => void server.middlewares.use(leadToPage),
    configurePreviewServer: (server) => void server.middlewares.use(leadToPage),
    transformIndexHtml: { order: 'pre', handler: includeFiles },
  };
}

/** The site's own faces keep their addresses, whatever package they come from. */
const FONTS: Record<string, string> = {
  'caveat-latin-400-normal.woff2': 'fonts/changelog-hand.woff2',
  'vt323-latin-400-normal.woff2': 'fonts/changelog-pixel.woff2',
};

const leadToPage: Connect.NextHandleFunction = (request, _response, next) => {
  const [path = '', query = ''] = (request.url ?? '').split('?');
  if (readModulePath(path)) request.url = `/standalone.html?${query}`;
  if (path === '/changelog/') request.url = `/changelog.html?${query}`;
  next();
};

/** A text of the dictionaries, as `%en.error.reload%`. */
const TEXT = /%(en|zh-CN)\.(\w+)\.(\w+)%/g;

/** What a page needs before its modules are there, or without them, several pages share as files. */
function includeFiles(html: string): string {
  const whole = html.replace(/<!-- include (\S+) -->/g, (_mark, file: string) => {
    const text = readFileSync(new URL(`app/src/${file}`, import.meta.url), 'utf8');
    const tag = { '.js': 'script', '.css': 'style' }[extname(file)];
    return tag ? `<${tag}>\n${text}</${tag}>` : text;
  });
  const told = whole.replace(TEXT, (_mark, language, section, name) =>
    Reflect.get(readLocale(language)[section] ?? {}, name),
  );
  // Nobody reads comments there.
  return told.replace(/^ *\/\/ .*\n/gm, '');
}
