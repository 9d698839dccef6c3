import { dirname, relative } from 'node:path';
import type { Plugin } from 'vite';
import { DASHBOARD, findFirstFiles, WINDOWS } from './firstFiles.ts';

/** Styles for browsers that are too old for these pages anyway. */
const FALLBACK = /@layer properties ?\{\s*@supports[^{]+\{[^{]+\{[^}]*\}\s*\}\s*\}/;

const STYLES = {
  // The next part of the dashboard loads all styles.
  'ui/firstStyles.css': DASHBOARD,
  'ui/windowStyles.css': WINDOWS,
};

/** Reduces these styles to what the first screen of some pages needs. */
export function firstStyles(): Plugin {
  return {
    name: 'tavrin-first-styles',
    apply: 'build',
    enforce: 'pre',
    load(id) {
      const [, files] = Object.entries(STYLES).find(([file]) => id.endsWith(file)) ?? [];
      if (!files) return;
      const sources = findFirstFiles(files).map(
        (file) => `@source "${relative(dirname(id), file)}";`,
      );
      return ['@import "./styles.css" source(none);', ...sources].join('\n');
    },
    transform(code, id) {
      if (/\/(s|firstS|windowS)tyles\.css$/.test(id)) {
        return code.replace(FALLBACK, '');
      }
    },
  };
}
