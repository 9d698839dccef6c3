import { dirname, relative } from 'node:path';
import type { Plugin } from 'vite';
import { DASHBOARD, findFirstFiles } from './firstFiles.ts';

/** What stands in for registered properties in browsers too old for the pages. */
const FALLBACK = /@layer properties ?\{\s*@supports[^{]+\{[^{]+\{[^}]*\}\s*\}\s*\}/;

/** The dashboard waits only for the styles of its first screen. All of them come with the next part. */
export function firstStyles(): Plugin {
  return {
    name: 'tavrin-first-styles',
    apply: 'build',
    enforce: 'pre',
    load(id) {
      if (!id.endsWith('ui/firstStyles.css')) return;
      const sources = findFirstFiles(DASHBOARD).map(
        (file) => `@source "${relative(dirname(id), file)}";`,
      );
      return ['@import "./styles.css" source(none);', ...sources].join('\n');
    },
    transform(code, id) {
      if (id.endsWith('/styles.css') || id.endsWith('/firstStyles.css')) {
        return code.replace(FALLBACK, '');
      }
    },
  };
}
