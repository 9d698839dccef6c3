import { createElement } from 'react';
import { renderToString } from 'react-dom/server';
import { type Plugin, runnerImport } from 'vite';
import { includeStyles } from './sitePages.ts';

const SOURCE = './app/src/windows/quickAdd/QuickAdd.tsx';

/** Puts quick add's field into the page's file, so that it takes letters before React has loaded. */
export function firstFrame(): Plugin {
  return {
    name: 'tavrin-first-frame',
    transformIndexHtml: {
      order: 'post',
      async handler(html, { path, bundle }) {
        if (path !== '/quick-add.html') return;
        const { module } = await runnerImport<{ QuickAdd: () => React.ReactNode }>(SOURCE);
        const page = html
          .replace(
            '<div id="root">',
            (root) => root + renderToString(createElement(module.QuickAdd)),
          )
          // The first frame waits for the script that gives it the theme and the kept text.
          .replace('<script type="module"', (script) => `${script} blocking="render"`);
        return bundle ? includeStyles(page, bundle) : page;
      },
    },
  };
}
