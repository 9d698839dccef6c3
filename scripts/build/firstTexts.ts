import { readFileSync } from 'node:fs';
import type { Plugin } from 'vite';
import { findFirstFiles, findPages } from './firstFiles.ts';
import { LANGUAGES, readLocale } from './localeFiles.ts';

/** Of all texts, a page waits only for those that its code names. The others come after it. */
export function firstTexts(): Plugin {
  return {
    name: 'tavrin-first-texts',
    apply: 'build',
    load(id) {
      if (!id.endsWith('content/firstTexts.ts')) return;
      const named = findNames();
      const texts = LANGUAGES.map((language) => {
        const translation = pickTexts(readLocale(language), '', named);
        return [language, { translation }];
      });
      return `export const FIRST_TEXTS = ${JSON.stringify(Object.fromEntries(texts))}`;
    },
  };
}

function pickTexts(node: object, path: string, named: RegExp): object | undefined {
  const picked = Object.entries(node).flatMap(([key, value]) => {
    const name = path + key;
    const text =
      typeof value === 'object' ? pickTexts(value, `${name}.`, named) : named.test(name) && value;
    return text ? [[key, text]] : [];
  });
  return picked.length ? Object.fromEntries(picked) : undefined;
}

/** Matches the name of every text that the pages and the task list may show from the start. */
function findNames(): RegExp {
  // What records name is shown by screens, and those that do come later.
  const files = findFirstFiles(findPages()).filter((file) => !file.includes('/records/'));
  const names = files.flatMap((file) =>
    [...readFileSync(file, 'utf8').matchAll(NAME)].map(([, name = '', value]) =>
      // A value may complete the name. Otherwise only plurals go on, after a line.
      value ? name : `${name}(?![a-z0-9])`,
    ),
  );
  return new RegExp(`^(${names.join('|')})`, 'i');
}

/** The site's own markup names its texts for others, and has them in itself. */
const NAME = /(?<!data-i18n=)['"`](\w+\.[\w.]+)(\$?)/g;
