import { dirname, relative } from 'node:path';
import type { Plugin } from 'vite';
import { DASHBOARD, findFirstFiles } from './firstFiles.ts';

/** Styles for browsers that are too old for these pages anyway. */
const FALLBACK = /@layer properties ?\{\s*@supports[^{]+\{[^{]+\{[^}]*\}\s*\}\s*\}/;

/** Reduces `firstStyles.css` to the dashboard's first screen. The next part loads all styles. */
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
