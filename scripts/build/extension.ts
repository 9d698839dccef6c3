import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { basename, dirname, join, resolve } from 'node:path';
import type { Plugin } from 'vite';
import manifest from '../../app/extension/manifest.json' with { type: 'json' };
import { zip } from './zip.ts';

const INLINE_SCRIPT = /<script>([\s\S]*?)<\/script>/g;
const ICONS = Object.values(manifest.icons);

const { action, background, ...shared } = manifest;

/** One edition opens Tavrin by a button, the other in every new tab. Each stores its own data. */
const EDITIONS = {
  extension: manifest,
  'newtab-extension': {
    ...shared,
    name: `${manifest.name} · New Tab`,
    chrome_url_overrides: { newtab: 'index.html' },
  },
};

/** Packs the built application as browser extensions: as folders that can be loaded, and as archives. */
export function extension(): Plugin {
  let folder = '';
  return {
    name: 'tavrin-extension',
    apply: 'build',
    configResolved({ root, build }) {
      folder = resolve(root, build.outDir);
    },
    closeBundle() {
      const application = collectApplication(folder);
      for (const [name, about] of Object.entries(EDITIONS)) {
        const files = {
          'manifest.json': Buffer.from(JSON.stringify(about, null, 2)),
          ...('background' in about && {
            'background.js': readFileSync(
              new URL('../../app/extension/background.js', import.meta.url),
            ),
          }),
          ...application,
        };
        for (const [path, file] of Object.entries(files)) {
          mkdirSync(join(folder, name, dirname(path)), { recursive: true });
          writeFileSync(join(folder, name, path), file);
        }
        writeFileSync(join(folder, `tavrin-${name}.zip`), zip(files));
      }
    },
  };
}

/** Collects the dashboard's page and all files that it may load, without those of other pages. */
function collectApplication(folder: string): Record<string, Buffer> {
  const read = (path: string) => readFileSync(join(folder, path));
  const locales = readdirSync(join(folder, 'locales')).map((name) => `locales/${name}`);
  const files = Object.fromEntries([...ICONS, ...locales].map((path) => [path, read(path)]));
  Object.assign(files, splitPage(read('index.html').toString()));

  const pictures = readdirSync(folder).filter((name) => name.endsWith('.png'));
  const assets = readdirSync(join(folder, 'assets')).map((name) => `assets/${name}`);
  const others = new Set([...pictures, ...assets]);
  // This list grows in the loop, since a found file can name more files.
  const texts = Object.values(files).map(String);
  for (const text of texts) {
    for (const path of others) {
      if (!text.includes(basename(path))) continue;
      others.delete(path);
      files[path] = read(path);
      if (/\.(js|css)$/.test(path)) texts.push(String(files[path]));
    }
  }
  return files;
}

/** Browsers run no inline scripts in pages of an extension, so each becomes a file. */
function splitPage(page: string): Record<string, Buffer> {
  const scripts: Record<string, Buffer> = {};
  const html = page.replace(INLINE_SCRIPT, (_tag, script: string) => {
    const name = `start-${Object.keys(scripts).length + 1}.js`;
    scripts[name] = Buffer.from(script);
    return `<script src="./${name}"></script>`;
  });
  return { 'index.html': Buffer.from(html), ...scripts };
}
